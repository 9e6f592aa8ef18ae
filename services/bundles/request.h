#pragma once

#include <filesystem>
#include <future>
#include <memory>
#include <optional>
#include <string>

#include "engine/content/asset_bundle.h"
#include "services/web_request.h"

namespace services {

// Brings one version of a bundle: from the cache, else from its address into the cache. Checking, reading and writing
// are done by another thread.
class BundleRequest {
public:
    BundleRequest(std::string bundle, std::string url, std::string hash);

    bool Advance();  // once a frame; true when it is done
    float Progress() const;

    // When it is done. Neither a bundle nor an error: it could not be written.
    const std::shared_ptr<engine::AssetBundle>& Bundle() const { return m_opened; }
    const std::string& Error() const { return m_error; }
    int ResponseCode() const { return m_transfer ? m_transfer->ResponseCode() : 0; }

private:
    enum class Step { ReadCache, Transfer, CheckAndWrite, Done };

    void FinishStep();
    void Fetch();
    void BeginCheckAndWrite();
    std::filesystem::path WaitingFile() const;  // beside its place in the cache
    void EnterCache();
    void Open();

    std::string m_name, m_url, m_hash;
    Step m_step = Step::ReadCache;
    std::shared_ptr<WebRequest> m_transfer;
    engine::BundleFiles m_files;
    std::shared_ptr<engine::AssetBundle> m_opened;
    std::string m_error;
    std::future<bool> m_work;  // uses the members above: the last, so that it ends first
};

}  // namespace services
