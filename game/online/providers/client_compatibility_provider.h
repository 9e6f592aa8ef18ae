/*
 * Keeps a three-valued verdict on this build and exposes it as static questions that can be asked
 * whether or not an instance exists. A fetch is due while the verdict is Pending, so Invalidate is
 * what makes a new one due after a verdict has been reached. The answer arrives in OnGotFetchData,
 * or in OnGotFetchError when the fetch fails.
 */
#pragma once

#include <map>
#include <memory>
#include <string>

#include "game/online/requests/auto_refetch_provider.h"

class BlockingSpinner;

namespace Messages {
inline constexpr QM::Message<> OnReceivedClientCompatibilityResponse{"OnReceivedClientCompatibilityResponse"};
}

struct SetClientVersionRequest : BaseRequest {
    SetClientVersionRequest(const std::string& clientVersion, const std::string& debugBuildIdentifier);
};

// Tells the server which build this is, after every sign-in and reconnection, and learns whether it may play.
class ClientCompatibilityProvider : public AutoRefetchProvider<ClientCompatibilityProvider>, private FetchGate {
public:
    static void Describe(engine::TypeBuilder<ClientCompatibilityProvider>& type);
    enum class CompatibilityState { Pending, Compatible, Incompatible };

    // Constructor and destructor are defined out of line because BlockingSpinner is only forward
    // declared here, and destroying a unique_ptr needs the complete type.
    ClientCompatibilityProvider();
    ~ClientCompatibilityProvider() override;

    // The gates of the online features. Without the provider all are shut.
    static bool IsAuthenticatedAndCompatible();
    static bool HasAuthenticatedOnceAndCompatible();
    static bool CanPlayGame();  // compatible, and the properties are loaded
    // A missing provider counts as pending. IsPending and IsCompatible are thus never both true,
    // and both are false only when an existing provider is Incompatible.
    static bool IsPending() { return !HasInstance() || Instance()->m_state == CompatibilityState::Pending; }
    static bool IsCompatible() { return HasInstance() && Instance()->m_state == CompatibilityState::Compatible; }

    bool UpdateAvailable() const { return m_updateAvailable; }
    const std::string& ServerClientVersion() const { return m_serverClientVersion; }
    std::string GetMatchmakingVersionString(bool withUnitDefsId) const;

    // Only the verdict goes back; the version strings and m_updateAvailable keep their last
    // values.
    void Invalidate() { m_state = CompatibilityState::Pending; }
    void ShowBlockingDialog();
    void ClearBlockingDialog();

    bool ShouldRun() const override;
    void OnCreated() override;
    void OnDestroyed() override;

protected:
    bool FetchOnFirstBegin() const override { return true; }
    bool FetchOnEveryBegin() const override { return true; }
    bool FetchIsDue() const override { return m_state == CompatibilityState::Pending; }
    void OnAboutToFetch(AutoRefetchProviderFetchReason /*fetchReason*/) override {}
    // m_state is left alone, so a verdict that was Pending stays so and FetchIsDue remains true.
    void OnGotFetchError() override { m_matchmakingVersionString = "MMV-ERROR"; }
    void OnGotFetchData(const std::string& responseJSON) override;
    void SendFetchRequest(GSRequestTracker::Callback handler) override;

private:
    bool IsOpen() const override;
    void OnAccountSwapped();

    CompatibilityState m_state = CompatibilityState::Pending;
    std::string m_matchmakingVersionString;
    bool m_updateAvailable = false;
    std::string m_serverClientVersion;
    std::map<std::string, std::string> m_currentABGroups;
    bool m_accountSwappedReload = false;
    std::unique_ptr<BlockingSpinner> m_spinner;
};
