#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/objects/component.h"
#include "engine/objects/scene_object.h"
#include "game/ui/input/buttons/button.h"
#include "game/ui/text/ui_text.h"

// What a device's service would show of its own, over everything else: a question with up to three answers.
class StandInCard : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<StandInCard>& type);

    struct Answer {
        std::string text;
        std::function<void()> chosen;
    };
    // Only one of the answers is called, or `gone` when the card ends without one.
    static StandInCard& Open(const std::string& title, std::vector<Answer> answers, std::function<void()> gone,
                             const std::string& cardTemplate = "StandIns/Card");

    // Tells the seconds that are left; then the first answer is another.
    void CountDown(float seconds, Answer afterwards);
    void Choose(int answer);

    void OnUpdate() override;
    void OnDestroyed() override;

private:
    void ShowSeconds();

    engine::Ref<UIText> m_title, m_body;
    std::vector<engine::Ref<UIButton_Cor>> m_buttons;

    std::vector<Answer> m_answers;
    std::function<void()> m_gone;
    Answer m_afterwards;
    float m_secondsLeft = 0;
};
