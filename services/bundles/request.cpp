/*
 * Moves a request through its steps by polling. The constructor begins a cache read or a transfer,
 * and Advance looks, without waiting, whether that step is over and lets FinishStep begin the
 * next. A cache read that fails falls back to the transfer; a transferred body is checked, written
 * under a waiting name and renamed into place. The worker fills m_files without a lock, so this
 * thread may touch them only after m_work.get().
 */
#include "services/bundles/request.h"

#include "engine/base/error.h"
#include "engine/device/data_folder.h"
#include "services/bundles/archive.h"
#include "services/bundles/cache.h"
#include "services/disk_space.h"

namespace services {
namespace {

engine::BundleFiles ReadCheckedArchive(std::string_view archive, const std::string& hash) {
    if (ArchiveHash(archive) != hash) throw engine::Error("the archive is not the one that the manifest names");
    return ReadArchive(archive);
}

}  // namespace

BundleRequest::BundleRequest(std::string bundle, std::string url, std::string hash)
    : m_name(std::move(bundle)), m_url(std::move(url)), m_hash(std::move(hash)) {
    if (!BundleCache::IsVersionCached(m_name, m_hash)) {
        Fetch();
        return;
    }
    m_work = std::async(std::launch::async, [this, file = BundleCache::FileOf(m_name, m_hash)] {
        try {
            if (std::filesystem::file_size(file) > ArchiveLimits().archiveBytes) throw engine::Error("too large");
            m_files = ReadCheckedArchive(engine::ReadFile(file).value_or(""), m_hash);
            return true;
        } catch (const std::exception&) {
            // Removed, so that a later request doesn't stumble over the same file; the false makes
            // FinishStep fetch the bundle instead.
            std::error_code ignored;
            std::filesystem::remove(file, ignored);
            return false;
        }
    });
}

float BundleRequest::Progress() const {
    return m_transfer ? m_transfer->Progress() : 1;
}

bool BundleRequest::Advance() {
    if (m_step == Step::Done) return true;
    const bool isStepOver = m_step == Step::Transfer
                                ? m_transfer->IsDone()
                                : m_work.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
    if (!isStepOver) return false;
    try {
        FinishStep();
    } catch (const std::exception& error) {
        m_error = error.what();
        m_step = Step::Done;
    }
    return m_step == Step::Done;
}

void BundleRequest::FinishStep() {
    if (m_step == Step::Transfer) return BeginCheckAndWrite();
    // Rethrows what the worker threw, such as a wrong hash, and Advance keeps it as the error. It
    // also empties the future, so m_step has to move on before Advance polls again.
    const bool succeeded = m_work.get();
    if (m_step == Step::ReadCache) return succeeded ? Open() : Fetch();
    m_step = Step::Done;
    if (succeeded) EnterCache();
}

void BundleRequest::Fetch() {
    m_step = Step::Transfer;
    m_transfer = WebRequest::Get(m_url, {}, {.maxBytes = ArchiveLimits().archiveBytes});
}

// In one go: each step that this thread has to begin costs a frame, and bundles come one after the other.
void BundleRequest::BeginCheckAndWrite() {
    if (!m_transfer->Error().empty()) throw engine::Error(m_transfer->Error());
    m_step = Step::CheckAndWrite;
    // The size is rounded down to whole megabytes, hence the strict comparison: a body of 5.5 MB
    // counts as 5 and needs 6 free.
    const bool fits = DiskSpace::FreeMegabytes() > std::ssize(m_transfer->Body()) >> 20;
    m_work = std::async(std::launch::async, [this, fits, file = WaitingFile()] {
        // Outside the try, because a bad archive has to become an error, while a failed write only
        // yields false.
        m_files = ReadCheckedArchive(m_transfer->Body(), m_hash);
        try {
            if (fits) engine::WriteFileSafely(file, m_transfer->Body());
            return fits;
        } catch (const std::exception&) {
            return false;
        }
    });
}

std::filesystem::path BundleRequest::WaitingFile() const {
    return BundleCache::FileOf(m_name, m_hash + ".waiting");
}

// Only this thread can tell whether its files may come.
void BundleRequest::EnterCache() {
    std::error_code failure;
    if (const std::string why = engine::AssetBundle::WhyRefused(m_files); !why.empty()) {
        std::filesystem::remove(WaitingFile(), failure);
        throw engine::Error(why);
    }
    // The final name appears only now that the files are accepted. If renaming fails, the request
    // ends with neither bundle nor error.
    std::filesystem::rename(WaitingFile(), BundleCache::FileOf(m_name, m_hash), failure);
    if (!failure) Open();
}

void BundleRequest::Open() {
    m_opened = engine::AssetBundle::Open(m_name, std::move(m_files));
    m_step = Step::Done;
}

}  // namespace services
