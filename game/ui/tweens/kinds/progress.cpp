/*
 * These tweens run an image's fill or a timeline's time between two parts of the whole. Each finds
 * its component in Init and disables itself when there is none.
 */
#include "game/ui/tweens/kinds/progress.h"

#include "game/core/services/module_log.h"
#include "game/core/utilities/extension_methods.h"

void TweenImageFill::Describe(engine::TypeBuilder<TweenImageFill>& type) {
    type.Class<SmoothTweener>("TweenImageFill");
    ENGINE_FIELDS(m_fillStart, m_fillEnd);
}

void TweenImageFill::Init() {
    m_image = GetComponent<engine::Image>();
    if (!m_image) SetEnabled(false);
}

void TweenImageFill::ApplyValue() {
    if (!m_image) return;
    m_image->SetFillAmount(TweenerUtil::LerpUnclamped(m_fillStart, m_fillEnd, ClampedValue()));
    QM::ModuleLog& log = QM::ModuleLog::Get("Tweens");
    // The path is put together only when the log is on, as this runs on each step.
    if (log.IsEnabled()) log.Write("Tweening fill on " + QM::ExtensionMethods::GetObjectPath_Dev(&sceneObject()));
}

void TweenTimeline::Describe(engine::TypeBuilder<TweenTimeline>& type) {
    type.Class<SmoothTweener>("TweenTimeline");
    ENGINE_FIELDS(m_alphaStart, m_alphaEnd);
}

void TweenTimeline::Init() {
    m_playableDirector = GetComponent<engine::TimelinePlayer>();
    if (!m_playableDirector) SetEnabled(false);
}

void TweenTimeline::ApplyValue() {
    if (!m_playableDirector) return;
    const float part = TweenerUtil::LerpUnclamped(m_alphaStart, m_alphaEnd, ClampedValue());
    // A part of 0.25 in a timeline of 4 seconds stands at second 1. Evaluate follows, so that the
    // objects take the pose of the new time.
    m_playableDirector->SetTime(m_playableDirector->Duration() * part);
    m_playableDirector->Evaluate();
}
