#include "game/tutorial/ui/engine/lessons_check.h"

#include <algorithm>

#include "engine/objects/scene_object.h"
#include "game/ai/tutorial/bot_script.h"
#include "game/match/flow/match_configuration.h"
#include "game/online/requests/served_data.h"
#include "game/tutorial/model/game_tutorial_data.h"
#include "game/ui/dialogs/dialog_manager.h"
#include "game/widgets/display/timelines/meta_anim_timelines.h"

namespace {

using Exists = bool (*)(const std::string& name);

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
bool HasConfiguration(const std::string& name) {
    const auto* const all =
        dynamic_cast<const MatchConfigurationSerializable*>(engine::Content::Load("match/named_configurations"));
    return all && all->FindMatchConfigById(name).m_isFtueMatch;
}

// Which text of which payload names what.
struct Reference {
    PayloadType_Game payload;
    std::size_t place;
    const char* kind;
    Exists exists;
};
constexpr Reference c_references[] = {
    {PayloadType_Game::CorvaneSetupGamePayload, 0, "bot script", HasBotScript},
    {PayloadType_Game::CorvaneSetupGamePayload, 2, "configuration of a lesson's match", HasConfiguration},
    {PayloadType_Game::TriggerActionHighlighting, 0, "timeline", HasTimeline},
    {PayloadType_Game::TriggerRetryBattleIfDefeated, 0, "dialog", HasDialog},
    {PayloadType_Game::TriggerRetryBattleIfDefeated, 1, "dialog", HasDialog},
    {PayloadType_Game::TriggerTowerDestructionTutorial, 1, "dialog", HasDialog},
    {PayloadType_Game::TriggerPlayCardsReminderTutorial, 0, "dialog", HasDialog},
    {PayloadType_Game::TriggerChangeDisplayNameTutorial, 0, "dialog", HasDialog},
};

void CheckStep(const TutorialStep& step, const std::string& place, std::vector<std::string>& faults) {
    for (const Reference& reference : c_references) {
        if (step.PayloadType() != static_cast<int>(reference.payload)) continue;
        if (reference.place >= step.PayloadData().size()) continue;
        const std::string& name = step.PayloadData()[reference.place];
        if (!name.empty() && !reference.exists(name)) faults.push_back(place + "no " + reference.kind + " " + name);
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
            CheckStep(set->Steps()[step], place, faults);
            CheckTexts(*lessons, set->Steps()[step], place, faults);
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
