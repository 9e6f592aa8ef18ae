/*
 * Holds the unit names for which a remote model exists, and loads them through the provider
 * machinery only on request. The request sets a flag that ShouldRun reports, so an idle provider
 * is left alone; callers ask IsReady before they rely on an answer.
 */
#pragma once

#include <string>
#include <vector>

#include "engine/content/content.h"
#include "game/core/services/provider.h"

namespace QM {

// The models that have a page on the web.
class USDZList : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<USDZList>& type);
    bool UnitExistsRemotely(const std::string& unitnameNoSpacesLower) const;

private:
    std::vector<std::string> m_units;
};

}  // namespace QM

// Loads that list when somebody first asks for it.
class RemoteUSDZProvider : public QM::Provider<RemoteUSDZProvider> {
public:
    static void Describe(engine::TypeBuilder<RemoteUSDZProvider>& type);

    static void RequestUSDZ();
    // False as long as there is no instance or its list is still null, so it can be asked at any
    // time.
    static bool IsReady() { return HasInstance() && Instance()->m_currentUSDZList; }
    static bool UnitExistsRemotely(const std::string& unitnameNoSpaceLowercase);

    bool ShouldRun() const override { return m_requestedUSDZProvider; }
    void BeginPerformOperation() override;
    void PerformOperation() override {}
    void EndPerformOperation() override {}

private:
    bool m_requestedUSDZProvider = false;
    engine::Ref<QM::USDZList> m_currentUSDZList;
};
