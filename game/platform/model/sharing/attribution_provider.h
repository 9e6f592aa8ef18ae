#pragma once

#include <functional>
#include <optional>
#include <string>

#include "game/core/services/provider.h"
#include "game/online/requests/record.h"

// Where an installation came from, as the service tells it.
struct AppConversionData {
    void Fields(RecordFields& field);

    std::string media_source, af_web_dp, click_time, shortlink, af_click_lookback, orig_cost, install_time,
        cost_cents_USD, af_dp, campaign, af_message;
    bool is_first_launch = false;
    std::string af_status;
};

// The link that opened the game, as the service tells it.
struct DeepLinkInfo {
    void Fields(RecordFields& field);

    std::string af_web_dp, af_dp, pid, link, campaign, media_source, shortlink, install_time, af_status, path, scheme,
        host;
};

// Tells the service for installations of the player's milestones, and gets his personal links of invitation.
class AttributionProvider : public QM::Provider<AttributionProvider> {
public:
    static void Describe(engine::TypeBuilder<AttributionProvider>& type);

    using UserInviteLinkReadyCallBack = std::function<void(const std::string& attributionUserInviteLink)>;

    // --- Milestones
    static void SendEvent(const std::string& attributionEventName);
    static void BattleCountCompleted(int numBattlesPlayed);
    static void CardsCollected(int numCardsInInventory, int numNewCards, int maxCardsAvailable);
    static void PlayerLevelUp(int newPlayerLevel);
    static void PlayerTierUp(int newPlayerTier);
    static void ReportNumIAPsToAttribution(int numIAPs);
    static void ReportIAPPurchaseToAttribution(const std::string& transactionId, const std::string& receipt,
                                               const std::string& productID, const std::string& priceStr,
                                               const std::string& currency);

    // --- Invitations
    static bool HasInviteLinks();  // where it is false, none is offered
    // Answered once, in a later frame; where the service fails, with the store's address.
    static void GenerateUserInviteLink(const std::string& inviteCampaign, UserInviteLinkReadyCallBack callback);

    // --- What the service told in this run
    static std::optional<AppConversionData> GetAppConversionData();
    static std::optional<DeepLinkInfo> GetDeepLinkInfo();
    static bool IsQADevice();  // one of the makers' own, which sends no milestones

    // Once the player has consented and signed in.
    bool ShouldRun() const override;
    void BeginPerformOperation() override;
    void PerformOperation() override;
    void EndPerformOperation() override {}
};
