/*
 * Declares the list button that a store section uses, which adds two offer states and a background
 * chosen by section to the common button. The states change through the toggles, which also notify
 * the data binding. Messages are heard from OnEnabled until OnDisabled.
 */
#pragma once

#include <string>

#include "game/core/messages/listening.h"
#include "game/ui/text/data_binding.h"
#include "game/widgets/navigation/lists/list_snap_button.h"

// The button of a section of the store. It shines while an offer runs there.
class StoreListSnapButton : public ListSnapButton {
public:
    static void Describe(engine::TypeBuilder<StoreListSnapButton>& type);

    using ListSnapButton::Init;
    void Init(const std::string& label, const std::string& sectionId, engine::Ref<engine::Sprite> icon,
              engine::Ref<engine::ScrollView> scrollView, engine::Ref<engine::RectTransform> targetContent,
              ClickCallback onClickCallback) override;
    void RefreshOffers();
    void TogglePrimeTime(bool isActive);
    void ToggleCometDiscount(bool isActive);

    void OnEnabled() override;
    void OnDisabled() override { m_listening.Stop(); }

private:
    // Which offer ran out does not matter: the section's state is asked for afresh.
    void OnOfferExpired(const std::string& /*offerInstanceId*/) { RefreshOffers(); }
    engine::Ref<engine::Sprite> SnapBackground() const {
        return m_isCometSnap ? m_cometBackgroundSprite : m_backgroundSprite;
    }

    engine::Ref<engine::Sprite> m_backgroundSprite, m_cometBackgroundSprite;
    bool m_primeTimeActive = false;
    bool m_cometDiscountActive = false;
    // Set in Init from the section id; until then the plain background is used.
    bool m_isCometSnap = false;
    QM::Listening m_listening;
};
