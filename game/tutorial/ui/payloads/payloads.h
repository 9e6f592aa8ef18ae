#pragma once

#include <optional>
#include <span>
#include <string>
#include <vector>

#include "game/tutorial/model/data/tutorial_step.h"

class TutorialsManager;

// What one of the game's kinds of payload does. Most then end a step to which nothing else was given to end it; of the
// others, whoever goes on with the step sees to that.
struct TutorialPayloadRule {
    PayloadType_Game kind;
    void (*act)(TutorialsManager& manager, TutorialStep& step);
    bool completesAtOnce = true;
};

const TutorialPayloadRule* FindPayloadRule(PayloadType_Game kind);  // none for the engine's kinds

// One list for each file of this folder.
std::span<const TutorialPayloadRule> BattlePayloads();
std::span<const TutorialPayloadRule> FrontEndPayloads();
std::span<const TutorialPayloadRule> LessonPayloads();  // those that the dispatcher and the looks go on with

// How the texts of a step are read.
namespace PayloadText {

inline const std::string& Of(const TutorialStep& step, std::size_t index = 0) {
    return step.PayloadData()[index];
}
std::optional<bool> Flag(const std::string& text);  // "true" or "false" in any case
std::optional<int> Whole(const std::string& text);
int Integer(const std::string& text);               // -1 for none
float Seconds(const std::string& text);             // 0 for none
std::vector<std::string> Split(std::string text);   // at its commas, without blanks
std::vector<std::string> List(TutorialStep& step);  // the first, which loses its blanks

}  // namespace PayloadText
