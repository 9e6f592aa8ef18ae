#include "game/ui/skin/root.h"

#include <utility>

#include "engine/content/content.h"
#include "engine/objects/scene.h"
#include "game/core/services/core.h"
#include "game/ui/input/buttons/styled_button.h"
#include "game/ui/overlays/screen_fade.h"
#include "game/ui/text/string_id.h"
#include "game/ui/text/ui_text.h"

namespace {

// Hidden ones too: a label asks for font and text only when it is created.
void TranslateLabelsBelow(const engine::SceneObject& root) {
    constexpr engine::Inactive c_all = engine::Inactive::Include;
    for (UIText* label : root.GetComponentsBelow<UIText>(c_all)) label->ApplyStyle(false);
    for (UIStringID* label : root.GetComponentsBelow<UIStringID>(c_all)) label->RefreshTextFromStringID(false);
    for (StyledButton* button : root.GetComponentsBelow<StyledButton>(c_all)) {
        if (button->GetTextMode() == TextMode::StringID && !button->StringID().empty()) button->LocaliseText();
    }
}

}  // namespace

void UIRoot::Describe(engine::TypeBuilder<UIRoot>& type) {
    type.Class<engine::Component>("UIRoot");
}

void UIRoot::MakeIfMissing() {
    if (engine::Scenes::FindFirst<UIRoot>()) return;
    const auto* const root = dynamic_cast<engine::SceneObject*>(engine::Content::Load("ui/root"));
    if (!root) throw engine::Error("the content has no \"ui/root\"");
    // Its parts ask, as they are created, whether they are kept.
    engine::SceneObject& kept = engine::SceneObject::New("Interface");
    engine::Scenes::Persist(kept);
    engine::Instantiate(*root, &kept);
}

void UIRoot::OnCreated() {
    engine::Scenes::Persist(sceneObject());
    // Only from here on: a match without a window starts the framework too, and has no use for a fade.
    QM::Core::Services().initScreenFade = [] { ScreenFade::Init(); };
    m_language = QM::Languages::GetCurrentLanguage();
    QM::Languages::Event_OnLanguageChange().Add([root = engine::Ref<UIRoot>(this)] {
        if (root) root->FollowLanguage();
    });
}

void UIRoot::FollowLanguage() {
    const QM::Language language = QM::Languages::GetCurrentLanguage();
    if (std::exchange(m_language, language) == language) return;
    for (const std::unique_ptr<engine::Scene>& scene : engine::Scenes::All()) {
        for (const engine::Ref<engine::SceneObject>& root : scene->Roots()) TranslateLabelsBelow(*root);
    }
}
