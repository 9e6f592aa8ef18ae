#include "game/tutorial/ui/engine/lessons_check.h"

#include <algorithm>
#include <span>

#include "engine/objects/scene_object.h"
#include "game/ai/opponent/ai_definition.h"
#include "game/ai/tutorial/bot_script.h"
#include "game/core/text/text_format.h"
#include "game/match/flow/match_configuration.h"
#include "game/online/requests/served_data.h"
#include "game/player/catalogue/unit_catalogue.h"
#include "game/tutorial/model/game_tutorial_data.h"
#include "game/tutorial/ui/looks/animation_anchors.h"
#include "game/tutorial/ui/payloads/payloads.h"
#include "game/ui/dialogs/dialog_manager.h"
#include "game/widgets/display/timelines/meta_anim_timelines.h"

namespace {

bool HasTimeline(const std::string& name) {
    const auto* const guide = dynamic_cast<const engine::SceneObject*>(engine::Content::Load("tutorial/guide"));
    const auto* const hands = guide ? guide->GetComponentBelow<MetaAnimTimelineManager>() : nullptr;
    return hands &&
           std::ranges::count(hands->OwnTriggers(), name, &MetaAnimTimelineManager::TimelineTrigger::TimelineID) != 0;
}
bool HasDialog(const std::string& name) {
    return UIDialogManager::FindDefinitionByName(name) != nullptr;
}
bool HasBotScript(const std::string& name) {
    return engine::Resources::Load<BotScript>("botscripts/" + name) != nullptr;
}
bool HasOpponent(const std::string& name) {
    return engine::Resources::Load<AIDefinition>("ai/" + name) != nullptr;
}
bool HasConfiguration(const std::string& name) {
    const auto* const all =
        dynamic_cast<const MatchConfigurationSerializable*>(engine::Content::Load("match/named_configurations"));
    return all && all->FindMatchConfigById(name).m_isFtueMatch;
}
bool HasAnchor(const std::string& name) {
    return std::ranges::any_of(engine::Content::LoadScene("arena_crossing_gameplay_ftue"), [&](const auto* root) {
        const auto* const anchors = root->template GetComponentBelow<FTUE_HUDAnimationAnchors>();
        return anchors && anchors->GetAnimationAnchor(name);
    });
}
bool AreUnits(const std::string& names) {
    return std::ranges::all_of(PayloadText::Split(names), [](const std::string& name) {
        return UnitCatalogue::CurrentOrLocal().Find(name) != nullptr;
    });
}
bool IsNumber(const std::string& text) {
    return QM::ParseNumber(text).has_value();
}

// What a text of a payload or a completion has to be. A name may be left out, a number may not.
struct Meaning {
    int kind;
    std::size_t place;
    const char* what;
    bool (*holds)(const std::string& text);
};
template <class Kind>
constexpr Meaning Row(Kind kind, std::size_t place, const char* what, bool (*holds)(const std::string&)) {
    return {static_cast<int>(kind), place, what, holds};
}
using Payload = PayloadType_Game;
constexpr Meaning c_payloadTexts[] = {
    Row(Payload::CorvaneSetupGamePayload, 0, "bot script", HasBotScript),
    Row(Payload::CorvaneSetupGamePayload, 1, "opponent", HasOpponent),
    Row(Payload::CorvaneSetupGamePayload, 2, "configuration of a lesson's match", HasConfiguration),
    Row(Payload::TriggerActionHighlighting, 0, "timeline", HasTimeline),
    Row(Payload::TriggerRetryBattleIfDefeated, 0, "dialog", HasDialog),
    Row(Payload::TriggerRetryBattleIfDefeated, 1, "dialog", HasDialog),
    Row(Payload::TriggerTowerDestructionTutorial, 1, "dialog", HasDialog),
    Row(Payload::TriggerPlayCardsReminderTutorial, 0, "dialog", HasDialog),
    Row(Payload::TriggerPlayCardsReminderTutorial, 1, "number", IsNumber),
    Row(Payload::TriggerChangeDisplayNameTutorial, 0, "dialog", HasDialog),
    Row(Payload::HighlightUnitAndWaitForPlayer, 0, "card", AreUnits),
    Row(Payload::HighlightUnitAndWaitForPlayer, 1, "place in the arena", HasAnchor),
    Row(Payload::LockInputToUnit, 0, "card", AreUnits),
    Row(Payload::RemoveUnitFromMatchDeck, 0, "card", AreUnits),
    Row(Payload::SetupMatchDeckOrder, 0, "card", AreUnits),
    Row(Payload::AutoEquipNewCards, 0, "card", AreUnits),
    Row(Payload::CompleteSetIfUnitOwned, 0, "card", AreUnits),
    Row(Payload::TriggerReplaceUnitTutorial, 0, "card", AreUnits),
    Row(Payload::TriggerReplaceUnitTutorial, 1, "card", AreUnits),
    Row(Payload::TriggerUpgradeUnitLevelTutorial, 0, "card", AreUnits),
    Row(Payload::TriggerUpgradeUnitLevelTutorial, 1, "number", IsNumber),
};
using Completion = CompletionType_Game;
constexpr Meaning c_completionTexts[] = {
    Row(CompletionType_QM::WaitForTimer, 0, "number", IsNumber),
    Row(Completion::WaitForLockstepTime, 0, "number", IsNumber),
    Row(Completion::HasRequiredResources, 0, "number", IsNumber),
    Row(Completion::HasRequiredResourcesOrTimePassed, 0, "number", IsNumber),
    Row(Completion::HasRequiredResourcesOrTimePassed, 1, "number", IsNumber),
    Row(Completion::RemoteGeneralBelowHealth, 0, "number", IsNumber),
    Row(Completion::EnemyUnitsKilled, 0, "number", IsNumber),
    Row(Completion::EnemyUnitsKilled, 1, "unit", AreUnits),
    Row(Completion::EnemyUnitsSpawned, 0, "number", IsNumber),
    Row(Completion::EnemyUnitsSpawned, 1, "unit", AreUnits),
    Row(Completion::EnemyUnitsKilledOrTimePassed, 0, "number", IsNumber),
    Row(Completion::EnemyUnitsKilledOrTimePassed, 1, "unit", AreUnits),
    Row(Completion::PlayerUnitsKilledOrTimePassed, 0, "number", IsNumber),
    Row(Completion::PlayerUnitsKilledOrTimePassed, 1, "unit", AreUnits),
};

void CheckMeanings(std::span<const Meaning> meanings, int kind, const std::vector<std::string>& texts,
                   const std::string& place, std::vector<std::string>& faults) {
    for (const Meaning& meaning : meanings) {
        if (meaning.kind != kind) continue;
        const std::string text = meaning.place < texts.size() ? texts[meaning.place] : "";
        const bool isLeftOut = text.empty() && meaning.holds != IsNumber;
        if (!isLeftOut && !meaning.holds(text)) faults.push_back(place + "no " + meaning.what + " \"" + text + "\"");
    }
}

bool MeansSomething(const std::string& label) {
    return !label.empty() && !label.starts_with("??");
}
// Texts in places that mean nothing to their kind: they belong elsewhere, or to another kind.
void CheckTexts(const TutorialData_QM& lessons, const TutorialStep& step, const std::string& place,
                std::vector<std::string>& faults) {
    const std::pair<const std::vector<std::string>&, TutorialData_QM::Labels> texts[] = {
        {step.TriggerData(), lessons.GetTriggerDataLabels_Editor(step.TriggerType())},
        {step.PayloadData(), lessons.GetPayloadDataLabels_Editor(step.PayloadType())},
        {step.CompletionData(), lessons.GetCompletionDataLabels_Editor(step.CompletionType())}};
    for (const auto& [data, labels] : texts) {
        for (std::size_t i = 0; i < data.size(); ++i) {
            if (!data[i].empty() && (i >= labels.size() || !MeansSomething(labels[i])))
                faults.push_back(place + "nobody reads \"" + data[i] + "\"");
        }
    }
}

std::vector<int> SetsOfServer() {
    const services::Json data = ServedData("tutorial");
    std::vector<int> ids;
    for (const services::Json& set : data["sets"].Items()) ids.push_back(static_cast<int>(set["id"].AsInt()));
    return ids;
}

}  // namespace

std::vector<std::string> CheckLessons() {
    const auto* const lessons = engine::Resources::Load<TutorialData_QM>("TutorialData");
    if (!lessons) return {"content/resources/TutorialData.json: there are no lessons"};
    std::vector<std::string> faults;
    for (TutorialSet* const set : lessons->TutorialSets()) {
        for (std::size_t step = 0; step < set->Steps().size(); ++step) {
            const std::string place =
                "content/resources/lessons: " + set->ShortName() + ", step " + std::to_string(step + 1) + ": ";
            if (set->Steps()[step].SetID() != set->UniqueSaveID())
                faults.push_back(place + "has another set's m_setID");
            const TutorialStep& checked = set->Steps()[step];
            CheckMeanings(c_payloadTexts, checked.PayloadType(), checked.PayloadData(), place, faults);
            CheckMeanings(c_completionTexts, checked.CompletionType(), checked.CompletionData(), place, faults);
            CheckTexts(*lessons, checked, place, faults);
        }
        if (!set->AutocompleteConditionData().empty() &&
            !MeansSomething(
                lessons->GetSetAutocompleteConditionDataLabels_Editor(set->AutocompleteConditionType()).front()))
            faults.push_back("content/resources/lessons: " + set->ShortName() + " has no condition for its data");
    }
    if (lessons->GetAllSetIDs() != SetsOfServer())
        faults.push_back("content/server/tutorial.json: has other sets than resources/TutorialData, or another order");
    return faults;
}
