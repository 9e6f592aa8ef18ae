#pragma once

#include <string>
#include <vector>

#include "engine/canvas/graphic.h"
#include "engine/shown/models/renderer.h"
#include "game/appflow/downloads/shown/bundled_image.h"
#include "game/core/components/cached_component.h"
#include "game/ui/images/mesh_effects.h"
#include "game/widgets/display/effects/generic_event_ui.h"

// What wears the theme of a timed event. Each part stands for one slot of the theme, and is given the event again when
// another one is shown. Without an event nothing changes.

class GenericEventUITint : public QM::CachedComponent {
public:
    static void Describe(engine::TypeBuilder<GenericEventUITint>& type);
    enum class Identifier { border, borderGlow, innerGlow, title, groupTitle, solidBackground, iconGlow };

    virtual void PopulateFromGenericEvent(const GenericEventUIPtr& eventUI);
    void OnCreated() override;

private:
    engine::Ref<engine::Graphic> m_graphic;
    Identifier m_identifier = Identifier::border;
};
const engine::EnumTable& EnumTableOf(GenericEventUITint::Identifier);

class GenericEventRendererTint : public QM::CachedComponent {
public:
    static void Describe(engine::TypeBuilder<GenericEventRendererTint>& type);
    enum class Identifier { vortex1, vortex2 };

    virtual void PopulateFromGenericEvent(const GenericEventUIPtr& eventUI);
    void OnCreated() override;

private:
    engine::Ref<engine::Renderer> m_renderer;
    Identifier m_identifier = Identifier::vortex1;
};
const engine::EnumTable& EnumTableOf(GenericEventRendererTint::Identifier);

class GenericEventUIGradient : public QM::CachedComponent {
public:
    static void Describe(engine::TypeBuilder<GenericEventUIGradient>& type);
    enum class Identifier {
        backgroundGradient,
        borderGradient,
        prizeBackgroundGradient,
        nextBackgroundGradient,
        nextBorderGradient
    };

    virtual void PopulateFromGenericEvent(const GenericEventUIPtr& eventUI);
    void OnCreated() override;

private:
    engine::Ref<UIVertexGradient> m_gradient;
    Identifier m_identifier = Identifier::backgroundGradient;
};
const engine::EnumTable& EnumTableOf(GenericEventUIGradient::Identifier);

// The theme names the picture, which lies in "ui/events_dressing" unless the template names another bundle.
class GenericEventUIImage : public UIImageAssetBundleLoader {
public:
    static void Describe(engine::TypeBuilder<GenericEventUIImage>& type);
    enum class Identifier {
        background,
        keyImage,
        eventIcon,
        detailsTitleBG,
        detailsPanelBG,
        rulesIconA,
        rulesIconB,
        rulesIconC,
        ladderRewardBG,
        ladderRewardAmountBG
    };

    virtual void PopulateFromGenericEvent(const GenericEventUIPtr& eventUI);  // the same event is loaded once

private:
    Identifier m_identifier = Identifier::background;
    GenericEventUIPtr m_eventUI;
};
const engine::EnumTable& EnumTableOf(GenericEventUIImage::Identifier);

// Shows those of its objects that the theme asks for, and none without an event.
class SpecialEffectsDisplay : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<SpecialEffectsDisplay>& type);
    struct SpecialEffectMapping {
        static void Describe(engine::TypeBuilder<SpecialEffectMapping>& type);

        std::string Key;
        engine::Ref<engine::SceneObject> SceneObject;
    };

    void SetEventUI(const GenericEventUIPtr& eventUI);
    bool Knows(const std::string& key) const;

private:
    std::vector<SpecialEffectMapping> m_mappings;
};
