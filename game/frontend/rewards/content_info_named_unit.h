#pragma once

#include <functional>
#include <string>

#include "engine/canvas/image.h"
#include "game/frontend/cards/card_view.h"
#include "game/frontend/rewards/content_info_widget.h"

// Base of the widgets that show one particular unit, as a card or by its picture. A tap explains it.
class ContentInfoNamedUnit : public ContentInfoWidget {
public:
    static void Describe(engine::TypeBuilder<ContentInfoNamedUnit>& type);

    SimpleFrontEndCardView* CardView() const { return m_cardView.Get(); }
    void OnClicked() { DisplayRewardTooltip({}); }
    void DisplayRewardTooltip(std::function<void()> onDismissed) const;  // nothing for an unknown unit

protected:
    enum class Picture { InPlaceOfCard, BesideCard };
    void ShowUnit(const std::string& unitId, SimpleFrontEndCardView::DisplayContext context, Picture picture);
    const UnitDefinition* Unit() const;  // none for an unknown one
    std::string NameOr(const std::string& unknown) const;
    std::string NameInCapitals() const;  // an unknown unit is called that

private:
    void ShowCard(SimpleFrontEndCardView::DisplayContext context) const;
    void ShowPicture() const;

    engine::Ref<SimpleFrontEndCardView> m_cardView;
    engine::Ref<engine::Image> m_contentImage;
    bool m_useMiniArtForCardView = false;

    std::string m_unitId;
};
