/*
 * Fills the reward cards of the results screen: a spinning coin with an amount, a won chest with
 * its comet, and the change of rank points. Each Show call sets the texts, pictures and sounds for
 * one reward and activates the card where it applies. The coin and the chest remember what they
 * showed, and their click handlers build a tooltip from it. The coin alone needs a frame update,
 * which turns it along a curve.
 */
#include "game/battleview/results/rewards.h"

#include <array>
#include <string>

#include "engine/base/letter_case.h"
#include "engine/canvas/rect_transform.h"
#include "engine/time/clock.h"
#include "game/audio/playback/audio_controller.h"
#include "game/battleview/hud_parts.h"
#include "game/core/text/text.h"
#include "game/core/text/text_format.h"
#include "game/match/flow/match_configuration.h"
#include "game/meta/chests/records/comet_definition.h"
#include "game/meta/chests/records/gacha_definition.h"
#include "game/widgets/display/tooltips/corvane_tooltip.h"
#include "game/widgets/parts.h"

namespace {

// Empty for a currency that this client doesn't know.
std::string CurrencyText(const char* idFormat, CurrencyType type) {
    // The enum's name goes into the id in capitals: for a type named softCurrency, the format
    // STR_TOOLTIP_{0} gives STR_TOOLTIP_SOFTCURRENCY. A text that isn't found comes back empty
    // instead of showing the raw id.
    return QM::Text::TryGetString(QM::Format(idFormat, engine::UpperCase(engine::EnumName(type)))).value_or("");
}

std::string CurrencyName(CurrencyType type) {
    return CurrencyText("STR_{0}_NODIGIT", type);
}

}  // namespace

void GameResultsCurrencyReward::Describe(engine::TypeBuilder<GameResultsCurrencyReward>& type) {
    type.Class<engine::Component>("GameResultsCurrencyReward");
    // The registered name is a string apart from the method pointer, so renaming the method in C++
    // doesn't rename the operation.
    type.Operation("OnClicked", &GameResultsCurrencyReward::OnClicked);
    ENGINE_FIELDS(m_currencyLabel, m_currencyModels, m_coinSpinTransform, m_spinRate, m_spinRateCurveDuration);
}

void GameResultsCurrencyReward::CurrencyModelMapping::Describe(engine::TypeBuilder<CurrencyModelMapping>& type) {
    type.Record("CurrencyModelMapping");
    ENGINE_FIELDS(m_currencyType, m_modelObject, m_audioID);
}

void GameResultsCurrencyReward::Show(const RewardItem& currencyItem) {
    // A currency name that matches no enum member becomes UNKNOWN, so an amount can still be shown
    // for it. ShowCoin must come first, since it sets the m_currencyType that the name is then
    // read from.
    ShowCoin(engine::EnumFromName<CurrencyType>(currencyItem.CurrencyType()).value_or(CurrencyType::UNKNOWN), true);
    const std::string name = CurrencyName(m_currencyType);
    // With a name, 50 reads as "+50" followed by that name. Without one the shorter format avoids
    // a trailing space.
    m_currencyLabel->SetText(QM::Format(name.empty() ? "+{0}" : "+{0} {1}", currencyItem.AmountToGive(), name));
}

void GameResultsCurrencyReward::ShowAsCapReached(CurrencyType currencyType) {
    // The coin appears without its sound here, as nothing was paid.
    ShowCoin(currencyType, false);
    m_currencyLabel->SetText(QM::Text::Get("STR_RESULTS_BATTLE_COIN_LIMIT_REACHED"));
}

void GameResultsCurrencyReward::ShowCoin(CurrencyType type, bool sounds) {
    m_currencyType = type;
    // Every mapping is visited, so the models of other currencies are switched off as the matching
    // one comes on. A type with no mapping leaves all of them off and plays nothing.
    for (const CurrencyModelMapping& model : m_currencyModels) {
        ShowPart(model.m_modelObject, model.m_currencyType == type);
        if (sounds && model.m_currencyType == type) AudioController::Play(model.m_audioID);
    }
    sceneObject().SetActive(true);
    // Rotation and timer go back together, so a card that is shown again starts from the front and
    // at the beginning of the spin curve.
    m_coinSpinTransform->SetLocalRotation({});
    m_spinTimer = 0;
}

void GameResultsCurrencyReward::OnUpdate() {
    // Unscaled time keeps the coin turning at its usual speed when the game's time is slowed or
    // stopped.
    m_spinTimer += engine::Clock::UnscaledDeltaTime();
    // The curve is read at the share of the duration that has passed: 1.5 of 3 seconds reads it at
    // 0.5. Its value is a speed, so it is multiplied by the frame's time; 360 degrees a second
    // over 0.02 seconds turns the coin by 7.2 degrees.
    const float degrees =
        m_spinRate.Evaluate(Fraction(m_spinTimer, m_spinRateCurveDuration)) * engine::Clock::UnscaledDeltaTime();
    // Multiplying on the right turns the coin about its own Y axis, on top of the rotation it
    // already has.
    m_coinSpinTransform->SetLocalRotation(m_coinSpinTransform->LocalRotation() *
                                          engine::Quat::AngleAxis(degrees, {0, 1, 0}));
}

void GameResultsCurrencyReward::OnClicked() {
    // The tooltip may not exist yet, in which case a click does nothing.
    if (!CorvaneTooltip::IsInstanceCreated()) return;
    // The picture is looked up at the click, below the spinning transform, and the tooltip gets no
    // sprite if none is found. The tooltip is placed by the card's parent, so the card must have
    // one.
    const engine::Image* const coin = m_coinSpinTransform->sceneObject().GetComponentBelow<engine::Image>();
    CorvaneTooltip::Instance()->ShowStandardMode(
        CurrencyName(m_currencyType), CurrencyText("STR_TOOLTIP_{0}", m_currencyType),
        coin ? coin->GetSprite() : nullptr, engine::RectTransform::Of(*sceneObject().Parent()), {}, true);
}

void GameResultsGachaReward::Describe(engine::TypeBuilder<GameResultsGachaReward>& type) {
    type.Class<engine::Component>("GameResultsGachaReward");
    type.Operation("OnClicked", &GameResultsGachaReward::OnClicked);
    ENGINE_FIELDS(m_rewardData, m_cometAttachTransform, m_cometName);
}

void GameResultsGachaReward::Show(const MatchWinGachaBox* box) {
    // The object is switched before the other checks, so a null box hides it even when the setup
    // fields are empty.
    sceneObject().SetActive(box != nullptr);
    if (!box || !m_rewardData || !m_cometAttachTransform) return;
    // A box may have no definition; the look is then searched with its display id and an empty
    // override.
    const GachaDefinition* const kind = box->Definition();
    const GachaRewardDataMapping* const look =
        m_rewardData->FindDataForGacha(box->GetVisualDisplayId(), kind ? kind->gachaBoxDisplayOverride : "");
    // Without a matching look the card stays visible, but no comet is spawned, no sound plays, and
    // name and icon keep their earlier values.
    if (!look) return;
    look->SpawnComet(*m_cometAttachTransform);
    AudioController::Play(look->AudioID());
    m_cometName->SetText(CometDefinition::Get(box->gachaBoxType).LocalizedName());
    // Kept for OnClicked and CometIcon, which run after this call has ended.
    m_cometIcon = look->CometIcon();
}

void GameResultsGachaReward::OnClicked() {
    if (CorvaneTooltip::IsInstanceCreated())
        CorvaneTooltip::Instance()->ShowStandardMode("STR_STORE_SECTION_COMETS", "STR_TOOLTIP_COMETS", m_cometIcon,
                                                     engine::RectTransform::Of(*sceneObject().Parent()));
}

void GameResultsRankPointsReward::Describe(engine::TypeBuilder<GameResultsRankPointsReward>& type) {
    type.Class<engine::Component>("GameResultsRankPointsReward");
    ENGINE_FIELDS(m_rankPointTitle, m_rankPointChange, m_panelImageIfPositive, m_panelImageIfNegative,
                  m_textColorIfPositive, m_textColorIfNegative, m_animator, m_rankPointChangeDelay, m_audioIfWin,
                  m_audioIfLoss, m_audioIfTie);
}

bool GameResultsRankPointsReward::Show(const MatchResult& matchResult) {
    using enum MatchConfiguration::MatchType;
    const MatchConfiguration::MatchType type = MatchConfig().m_type;
    // Other kinds of match return before the card is touched, so its active state stays as it was.
    if (type != Ranked && type != Unranked) return false;
    const int change = matchResult.RankPointsChange();
    sceneObject().SetActive(true);
    m_rankPointTitle->SetText(QM::Text::Get(type == Ranked ? "STR_RANK_POINTS" : "STR_UNRANKED_MATCH"));
    // A negative number brings its own sign, so only the others get a plus: -12 gives "-12", 15
    // gives "+15" and 0 gives "+0". Zero also takes the positive colour and panel below.
    m_rankPointChange->SetText((change < 0 ? "" : "+") + std::to_string(change));
    m_rankPointTitle->SetColor(change < 0 ? m_textColorIfNegative : m_textColorIfPositive);
    // SetColor has just replaced the title's alpha as well. Copying the alpha of the other label
    // keeps the two equally visible, for instance in the middle of a fade.
    SetAlphaOf(*m_rankPointTitle, m_rankPointChange->GetColor().a);
    m_panelImageIfPositive->SetEnabled(change >= 0);
    m_panelImageIfNegative->SetEnabled(change < 0);

    // The outcome's number is the index into both arrays below: 0 is defeat, 1 win and 2 draw. The
    // enum's values and the two arrays must keep the same order.
    const auto outcome = static_cast<std::size_t>(matchResult.MatchOutcome());
    if (m_animator) m_animator->SetTrigger(std::array{"Defeat", "Win", "Draw"}[outcome]);
    AudioController::Play(std::array{m_audioIfLoss, m_audioIfWin, m_audioIfTie}[outcome]);
    // The message goes out after the delay, so listeners can start their part once the card has
    // been seen. The lambda captures nothing and needs no data of the card.
    CallLater(m_rankPointChangeDelay, [] { Messaging::Dispatch(Messages::OnShowRankPointsChange); });
    return true;
}

void ResultsScreenAnimatedValues::Describe(engine::TypeBuilder<ResultsScreenAnimatedValues>& type) {
    type.Class<engine::Component>("ResultsScreenAnimatedValues");
    // Registered as a field so that an animation can write it.
    ENGINE_FIELDS(m_victoryPointTotal);
}

void ResultsScreenGachaImpactTrigger::Describe(engine::TypeBuilder<ResultsScreenGachaImpactTrigger>& type) {
    type.Class<engine::Component>("ResultsScreenGachaImpactTrigger");
    ENGINE_FIELDS(m_gachaImpactTiming);
}
