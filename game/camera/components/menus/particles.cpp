/*
 * Ties particles to the interface. One component turns messages about screens and offers into Show
 * calls, which switch a camera and the gathered particle systems together. The other compares an
 * element's width with that of the frame before and stretches the emitter by the ratio.
 */
#include "game/camera/components/menus/particles.h"

#include "game/core/messages/screen_messages.h"
#include "game/platform/offers.h"
#include "game/ui/screens/base_screen.h"
#include "game/ui/screens/screen_manager.h"

void ParticleGroupVisibilityToggler::Describe(engine::TypeBuilder<ParticleGroupVisibilityToggler>& type) {
    type.Class<engine::Component>("ParticleGroupVisibilityToggler");
    ENGINE_FIELDS(m_particleCamera, m_screenName, m_turnOnDuringPrimeTimeOnly);
}

void ParticleGroupVisibilityToggler::OnCreated() {
    // Gathered once, so systems added below later are not switched.
    const auto below = sceneObject().GetComponentsBelow<engine::ParticleSystem>();
    m_particles.assign(below.begin(), below.end());
    // Asks whether the manager exists before using it. Without a manifest the type stays null, no
    // screen matches, and any screen that starts to show hides the particles.
    const ScreenManifest* const manifest =
        ScreenManager::IsInstanceCreated() ? ScreenManager::Instance()->Manifest() : nullptr;
    m_screenType = manifest ? manifest->GetScreenType(m_screenName) : nullptr;
}

void ParticleGroupVisibilityToggler::OnEnabled() {
    using Self = ParticleGroupVisibilityToggler;
    m_listening.To(Messages::OnScrnShowStart, this, &Self::OnScreenShowStart);
    m_listening.To(Messages::OnScrnHideCompl, this, &Self::OnScreenHideComplete);
    if (!m_turnOnDuringPrimeTimeOnly) return;
    m_listening.To(Messages::OnOffersRefreshed, this, &Self::CheckOffers);
    // Asks at once, since the next refresh may be a long way off.
    CheckOffers();
}

void ParticleGroupVisibilityToggler::OnDisabled() {
    // Ends what OnEnabled began, so that enabling again does not listen twice.
    m_listening.Stop();
}

void ParticleGroupVisibilityToggler::OnScreenShowStart(BaseScreen* screen) {
    // Compares the type's address, so a screen derived from the named one does not count.
    if (&screen->Type() != m_screenType) return Show(false);
    m_turnOnDuringPrimeTimeOnly ? CheckOffers() : Show(true);
}

void ParticleGroupVisibilityToggler::OnScreenHideComplete(BaseScreen* screen) {
    if (&screen->Type() == m_screenType) Show(false);
}

void ParticleGroupVisibilityToggler::CheckOffers() {
    Show(CurrentOffers::Get().HasPrimeTimeOffer());
}

void ParticleGroupVisibilityToggler::Show(bool shown) {
    if (m_particleCamera) m_particleCamera->sceneObject().SetActive(shown);
    for (const auto& system : m_particles) {
        if (!system) continue;
        // The object is made active before Play, so that the system starts on an active object.
        system->sceneObject().SetActive(shown);
        shown ? system->Play() : system->Stop();
    }
}

void ParticleEmitterObjectScaler::Describe(engine::TypeBuilder<ParticleEmitterObjectScaler>& type) {
    type.Class<engine::Component>("ParticleEmitterObjectScaler");
    ENGINE_FIELDS(m_objectScaler, m_objectDefaultWidth);
}

void ParticleEmitterObjectScaler::OnCreated() {
    m_emitter = GetComponent<engine::ParticleSystem>();
    if (m_emitter) m_authoredScale = m_emitter->shape.scale.x;
}

void ParticleEmitterObjectScaler::OnEnabled() {
    // Scale and width go back together: the updates multiply step by step, and must start from a
    // matching pair.
    if (m_emitter) m_emitter->shape.scale.x = m_authoredScale;
    m_lastObjectWidth = m_objectDefaultWidth;
}

void ParticleEmitterObjectScaler::OnUpdate() {
    if (!m_emitter || !m_objectScaler) return;
    const float width = m_objectScaler->GetRect().width;
    // Stores the new whole width and returns the old one. 200.4 and 200.9 both count as 200, so
    // such a change does nothing.
    const int lastWidth = std::exchange(m_lastObjectWidth, static_cast<int>(width));
    // From scale 2 and width 100, a width of 150 gives 3, and 300 after that gives 6. A last width
    // of zero is skipped, as it cannot be divided by.
    if (lastWidth != 0 && lastWidth != m_lastObjectWidth)
        m_emitter->shape.scale.x *= width / static_cast<float>(lastWidth);
}
