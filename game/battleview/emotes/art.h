#pragma once

#include <string>

#include "engine/canvas/image.h"
#include "engine/canvas/sprite.h"
#include "engine/canvas/text_label.h"
#include "engine/objects/component.h"
#include "engine/time/routine.h"
#include "game/core/services/bundle_delivery.h"

// What an emote looks like, on a ground in its sender's colour.
class HUDEmoteArt : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<HUDEmoteArt>& type);

    virtual void SetArt(const std::string& emoteId, const std::string& generalId, bool isFriendly, bool isActive);
    virtual bool IsReadyToBeDisplayed() const { return true; }

private:
    engine::Ref<engine::Image> m_background;
    engine::Ref<engine::Sprite> m_bgFriendly;
    engine::Ref<engine::Sprite> m_bgHostile;
};

// The general's face. One that can't be loaded leaves the ground empty.
class HUDEmoteArt_Icon : public HUDEmoteArt {
public:
    static void Describe(engine::TypeBuilder<HUDEmoteArt_Icon>& type);

    void SetArt(const std::string& emoteId, const std::string& generalId, bool isFriendly, bool isActive) override;
    bool IsReadyToBeDisplayed() const override { return m_loaded; }

    void OnDestroyed() override { ReleaseBundle(); }

private:
    engine::Routine ShowWhenLoaded(std::string name);
    void ReleaseBundle();

    engine::Ref<engine::Image> m_iconImage;

    AssetBundles::AssetLoadPtr m_load;
    bool m_loaded = false;
};

// A few words; the general's own, where it has any.
class HUDEmoteArt_Phrase : public HUDEmoteArt {
public:
    static void Describe(engine::TypeBuilder<HUDEmoteArt_Phrase>& type);

    void SetArt(const std::string& emoteId, const std::string& generalId, bool isFriendly, bool isActive) override;

private:
    engine::Ref<engine::TextLabel> m_phraseText;
};
