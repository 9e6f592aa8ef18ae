#pragma once

#include "engine/canvas/image.h"
#include "engine/shown/motion/timeline.h"
#include "game/ui/tweens/tweener.h"

// Fills the image on its object.
class TweenImageFill : public SmoothTweener {
public:
    static void Describe(engine::TypeBuilder<TweenImageFill>& type);

    float m_fillStart = 0;
    float m_fillEnd = 1;

protected:
    void Init() override;
    void ApplyValue() override;

private:
    engine::Ref<engine::Image> m_image;
};

// Scrubs through the timeline on its object.
class TweenTimeline : public SmoothTweener {
public:
    static void Describe(engine::TypeBuilder<TweenTimeline>& type);

    float m_alphaStart = 0;  // parts of the timeline's duration
    float m_alphaEnd = 1;

protected:
    void Init() override;
    void ApplyValue() override;

private:
    engine::Ref<engine::TimelinePlayer> m_playableDirector;
};
