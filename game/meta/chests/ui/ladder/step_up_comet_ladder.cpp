/*
 * A row of pips is built here from one tier of an offer's rewards, and what the player has earned
 * on it is handed to LadderClaims. SetRewards lays out the pip types, SetProgress fills the steps
 * taken, RecreateLadder turns the types into scene objects, and CheckRewardClaim compares progress
 * with what is claimed; each relies on the one before. A second component listens for screens and
 * offers, and picks the camera for the store's chest by whether the offer has a ladder.
 */
#include "game/meta/chests/ui/ladder/step_up_comet_ladder.h"

#include <algorithm>
#include <utility>

#include "game/core/messages/screen_messages.h"
#include "game/core/utilities/extension_methods.h"
#include "game/meta/chests/ui/ladder/ladder_claims.h"
#include "game/meta/store/model/catalogue/store_manager.h"
#include "game/meta/store/model/offers/ladder_reward_claims.h"
#include "game/ui/screens/base_screen.h"
#include "game/ui/screens/screen_manager.h"
#include "game/widgets/parts.h"

void StepUpCometLadder::StepUpPipEnumPair::Describe(engine::TypeBuilder<StepUpPipEnumPair>& type) {
    type.Record("StepUpCometLadder.StepUpPipEnumPair");
    ENGINE_FIELDS(type);
    ENGINE_FIELDS(pipTransform);
}

void StepUpCometLadder::Describe(engine::TypeBuilder<StepUpCometLadder>& type) {
    type.Class<engine::Component>("StepUpCometLadder");
    ENGINE_FIELDS(m_pipMappings, m_layoutGroup);
}

void StepUpCometLadder::SetRewardsAndProgress(const Offer& offer, const OffersProvider::PlayerOfferRecord* record,
                                              int rewardsTier, bool unlockingPip) {
    const auto& tiers = offer.config.ladderRewards;
    // A tier outside the list gives an empty ladder instead of an access beyond its end.
    const bool hasRewards = rewardsTier >= 0 && rewardsTier < std::ssize(tiers);
    SetRewards(hasRewards ? tiers[rewardsTier] : std::vector<RewardItem>(), offer.config.ladderStepsBetweenRewards);

    // ShowOn goes before Claimed, because it empties that set when the offer or player has
    // changed. The set is then copied and joined with the record's claims, so a reward counts as
    // claimed if either source knows of it.
    LadderClaims::Instance().ShowOn(*this, offer.offerInstanceId);
    std::set<int> claimed = LadderClaims::Instance().Claimed();
    if (record) {
        SetProgress(record->state.progression, unlockingPip);
        claimed.insert(record->state.claimedRewards.begin(), record->state.claimedRewards.end());
    }
    RecreateLadder(claimed);
    if (record && unlockingPip) CheckRewardClaim(*record);
}

void StepUpCometLadder::ClaimWhatIsDue(const Offer& offer, const OffersProvider::PlayerOfferRecord& record) {
    const auto claims = OffersLadderRewardClaimProvider::Instance();
    // The ladder isn't rebuilt here, so the rewards checked are those of the last SetRewards.
    if (!claims || !claims->WouldStart()) return;
    LadderClaims::Instance().ShowOn(*this, offer.offerInstanceId);
    CheckRewardClaim(record);
}

// --- Its steps

void StepUpCometLadder::SetRewards(std::vector<RewardItem> rewards, int stepsBetweenRewards) {
    m_stepsBetweenRewards = stepsBetweenRewards;
    // Fewer than one step between rewards leaves the ladder empty, which also keeps the division
    // in RecreateLadder from ever running with a divisor of zero.
    m_pipRewards = stepsBetweenRewards >= 1 ? std::move(rewards) : std::vector<RewardItem>();
    m_ladderPips.clear();
    // Each reward adds its steps and then its own pip: 2 rewards with 3 steps make 8 pips, with
    // the rewards at places 3 and 7. The last is told by its address, since an equal reward may
    // stand earlier.
    for (const RewardItem& reward : m_pipRewards) {
        m_ladderPips.insert(m_ladderPips.end(), stepsBetweenRewards, LadderPipType::EmptyProgressPip);
        m_ladderPips.push_back(PipFor(reward, &reward == &m_pipRewards.back()));
    }
}

StepUpCometLadder::LadderPipType StepUpCometLadder::PipFor(const RewardItem& reward, bool isLast) {
    // The last place wins over the kind of reward, so a final pip may hold a currency or a unit.
    if (isLast) return LadderPipType::FinalRewardPip;
    if (!reward.CurrencyType().empty()) return LadderPipType::CurrencyRewardPip;
    return reward.UnitId().empty() ? LadderPipType::EmptyProgressPip : LadderPipType::UnitRewardPip;
}

void StepUpCometLadder::SetProgress(int completedPips, bool unlockingPip) {
    // Reward pips aren't counted as steps. With 2 completed and unlockingPip set, the first step
    // becomes full, the second unlocking and the third stays empty. Nothing is set back to empty,
    // so this expects pips fresh from SetRewards.
    int count = 0;
    for (LadderPipType& pip : m_ladderPips) {
        if (IsReward(pip)) continue;
        if (++count > completedPips) return;
        const bool isNewest = unlockingPip && count == completedPips;
        pip = isNewest ? LadderPipType::UnlockingProgressPip : LadderPipType::FullProgressPip;
    }
}

void StepUpCometLadder::RecreateLadder(const std::set<int>& claimedRewards) {
    QM::ExtensionMethods::DestroyChildren(&sceneObject());
    // One entry for each reward, null until its pip is made, so that an index here is the same as
    // in m_pipRewards.
    m_rewardPipInstances.assign(m_pipRewards.size(), nullptr);
    if (m_layoutGroup) m_layoutGroup->MarkDirty();

    int progressPips = 0;
    bool unclaimedWasMet = false;
    engine::SceneObject* lastProgressPip = nullptr;
    for (std::size_t place = 0; place < m_ladderPips.size(); ++place) {
        if (!IsReward(m_ladderPips[place])) {
            lastProgressPip = MakePip(m_ladderPips[place], sceneObject());
            // Counted even if the pip couldn't be made, so the number of comets shown on a reward
            // stays right.
            ++progressPips;
            continue;
        }
        // A reward and its steps take m_stepsBetweenRewards + 1 places: with 3 steps, place 7
        // gives 7 / 4 = 1, the second reward.
        const std::size_t index = place / (m_stepsBetweenRewards + 1);
        // A reward hangs on the step pip before it, not on the row itself.
        engine::SceneObject* const made = lastProgressPip ? MakePip(m_ladderPips[place], *lastProgressPip) : nullptr;
        auto* const pip = made ? made->GetComponent<StepUpCometRewardPip>() : nullptr;
        if (!pip) continue;
        m_rewardPipInstances[index] = pip;
        const bool claimed = claimedRewards.contains(static_cast<int>(index));
        // The exchange runs just for unclaimed rewards, so the first of them alone is highlighted:
        // with 0 and 2 claimed out of four, that is 1, and 3 stays plain.
        const bool nextToClaim = !claimed && !std::exchange(unclaimedWasMet, true);
        const RewardItem& reward = m_pipRewards[index];
        if (!reward.CurrencyType().empty()) {
            pip->SetupCurrency(reward.CurrencyType(), reward.AmountToGive(), progressPips, claimed, nextToClaim);
        } else if (!reward.UnitId().empty()) {
            pip->SetupUnit(reward.UnitId(), reward.AmountToGive(), progressPips, claimed, nextToClaim);
        }
    }
}

engine::SceneObject* StepUpCometLadder::MakePip(LadderPipType type, engine::SceneObject& parent) const {
    // A type without a mapping or template gives null, which the caller skips.
    const auto found = std::ranges::find(m_pipMappings, type, &StepUpPipEnumPair::type);
    if (found == m_pipMappings.end() || !found->pipTransform) return nullptr;
    engine::SceneObject& pip = engine::Instantiate(*found->pipTransform, &parent);
    pip.SetActive(true);
    return &pip;
}

StepUpCometRewardPip* StepUpCometLadder::RewardPip(int rewardIndex) const {
    const bool exists = rewardIndex >= 0 && rewardIndex < std::ssize(m_rewardPipInstances);
    return exists ? m_rewardPipInstances[rewardIndex].Get() : nullptr;
}

// The record may know more than the pips, which it last changed when the ladder was made.
void StepUpCometLadder::CheckRewardClaim(const OffersProvider::PlayerOfferRecord& record) {
    std::set<int> due;
    for (int index = 0; index < std::ssize(m_pipRewards); ++index) {
        // Where a reward has no pip, the record alone decides.
        const bool isClaimed = (RewardPip(index) && RewardPip(index)->IsClaimed()) ||
                               std::ranges::count(record.state.claimedRewards, index) > 0;
        // With 3 steps and a progression of 7, rewards 0 and 1 are due at 3 and 6, while reward 2
        // waits for 9.
        if (!isClaimed && record.state.progression >= (index + 1) * m_stepsBetweenRewards) due.insert(index);
    }
    LadderClaims::Instance().Claim(due, m_stepsBetweenRewards);
}

// --- The chest beside it

void StepUpCometRenderGroupToggler::Describe(engine::TypeBuilder<StepUpCometRenderGroupToggler>& type) {
    type.Class<engine::Component>("StepUpCometRenderGroupToggler");
    ENGINE_FIELDS(m_groupRoot, m_regularCamera, m_wideCamera);
}

void StepUpCometRenderGroupToggler::OnEnabled() {
    m_listening.To(Messages::OnScrnShowStart, this, &StepUpCometRenderGroupToggler::OnScreenShown);
    m_listening.To(Messages::OnScrnHideCompl, this, &StepUpCometRenderGroupToggler::OnScreenHidden);
    m_listening.To(Messages::OnOffersRefreshed, this, &StepUpCometRenderGroupToggler::CheckOffers);
    // Offers may have been refreshed before this began to listen.
    CheckOffers();
}

void StepUpCometRenderGroupToggler::CheckOffers() {
    if (!OffersProvider::HasInstance()) return;
    const std::vector<OfferPtr> offers =
        OffersProvider::Instance()->GetActiveGlobalOffersOfType(OfferType::TimedVirtualGood);
    if (offers.empty()) return;
    const Offer::OfferConfig& config = offers.front()->config;
    if (config.targetItems.empty() || !config.hasProgression ||
        !StoreManager::Instance()->GetStoreItem(config.targetItems.front()))
        return;
    // Just one of the two flags is set: a ladder asks for the wide camera, an offer without one
    // for the regular.
    m_wideOfferActive = !config.ladderRewards.empty();
    m_regularOfferActive = !m_wideOfferActive;
    // An offer may begin while the store is open.
    if (BaseScreen* const screen = ScreenManager::Instance()->CurrentScreen()) OnScreenShown(screen);
}

void StepUpCometRenderGroupToggler::OnScreenShown(BaseScreen* screen) {
    if (screen->Type().ShortName() != "StoreScreen") return;
    ShowPart(m_regularCamera, m_regularOfferActive);
    ShowPart(m_wideCamera, m_wideOfferActive);
    ShowPart(m_groupRoot, m_regularOfferActive || m_wideOfferActive);
}

void StepUpCometRenderGroupToggler::OnScreenHidden(BaseScreen* screen) {
    // The flags stay as they are, so that OnScreenShown can bring the group back when the store is
    // opened again.
    if (screen->Type().ShortName() == "StoreScreen") ShowPart(m_groupRoot, false);
}
