#include "game/tutorial/ui/looks/button_highlight_manager.h"

void FTUE_ButtonHighlightManager::Describe(engine::TypeBuilder<FTUE_ButtonHighlightManager>& type) {
    type.Class<Provider>("FTUE_ButtonHighlightManager");
}

void FTUE_ButtonHighlightManager::AddHighlight(TutorialStep& /*tutorialStep*/, HighlightType /*type*/,
                                               const std::vector<std::string>& /*uiTagNames*/,
                                               HighlightActionComplete /*onComplete*/, bool /*overwriteUISort*/) {}
void FTUE_ButtonHighlightManager::ClearAllHighlightActions(HighlightType /*type*/) {}
