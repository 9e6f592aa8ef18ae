/*
 * Sets the alpha of its canvas group in each late update: 0 until the loading screens are
 * finished, then the rest of the fade, so 0.3 faded leaves 0.7.
 */
#include "game/tutorial/ui/looks/seen_while_uncovered.h"

#include "engine/types/type_info.h"
#include "game/ui/overlays/screen_fade.h"
#include "game/ui/ui_surroundings.h"

void SeenWhileUncovered::Describe(engine::TypeBuilder<SeenWhileUncovered>& type) {
    type.Class<engine::Component>("SeenWhileUncovered");
}

void SeenWhileUncovered::OnCreated() {
    m_group = GetComponent<engine::CanvasGroup>();
}
void SeenWhileUncovered::OnLateUpdate() {
    m_group->SetAlpha(UILoadingScreens::Get().AreFinished() ? 1 - ScreenFade::FadeAmount() : 0);
}
