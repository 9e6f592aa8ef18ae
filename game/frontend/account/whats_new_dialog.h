#pragma once

#include <string>
#include <vector>

#include "engine/canvas/paged_view.h"
#include "game/core/text/languages.h"
#include "game/ui/dialogs/dialog.h"
#include "game/ui/input/buttons/button.h"
#include "game/ui/text/ui_text.h"
#include "game/widgets/navigation/tabs/pagination.h"

enum class FeatureType {
    blank,
    newGeneric,
    newFeature,
    newEvent,
    newDeal,
    newUnit,
    newSummon,
    newFlyingUnit,
    newRareUnit,
    newEpicUnit,
    newLegendaryUnit,
    newUnitChanges,
    newGeneral,
};
const engine::EnumTable& EnumTableOf(FeatureType);

enum class FilterAction { None, ShowTo, HideFrom };
const engine::EnumTable& EnumTableOf(FilterAction);

// One page about one new thing, perhaps only for some languages or platforms.
class WhatsNew_ContentPage : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<WhatsNew_ContentPage>& type);

    enum class PlatformFilter { iOS, Android };
    friend const engine::EnumTable& EnumTableOf(PlatformFilter);

    FilterAction LanguagePageAction() const { return m_languageAction; }
    const std::vector<QM::Language>& LanguageList() const { return m_selectedLanguages; }
    FilterAction PlatformPageAction() const { return m_platformAction; }
    const std::vector<PlatformFilter>& PlatformList() const { return m_selectedPlatforms; }
    bool IsForThisPlayer() const;

    void OnCreated() override;

    FilterAction m_languageAction = FilterAction::None;
    std::vector<QM::Language> m_selectedLanguages;
    FilterAction m_platformAction = FilterAction::None;
    std::vector<PlatformFilter> m_selectedPlatforms;

private:
    engine::Ref<UIText> m_titleTextField, m_descriptionTextField, m_featureTypeTextField;
    engine::Ref<UIButton_Base> m_readMoreButton;  // optional
    engine::Ref<engine::Image> m_pageBackgroundArt, m_pageForegroundArt;
    FeatureType featureType = FeatureType::blank;
    bool m_hideReadMoreButton = false;
    std::string m_titleStringID, m_descriptionStringID;
};

// The pages of this version. They count as read when the player has continued from the last.
class UIDialog_WhatsNew : public UIDialog {
public:
    static void Describe(engine::TypeBuilder<UIDialog_WhatsNew>& type);

    void OnContinueClicked();
    bool IsEmpty();  // filters the pages anew

    void Setup(const DialogDefinition_Base<>& definition) override;

private:
    void SetupPageList();
    void FollowScroller(int page);
    void CloseDialog();

    engine::Ref<PaginationGroup> m_paginationGroup;
    engine::Ref<engine::SceneObject> m_contentPagesHolder;
    engine::Ref<engine::PagedView> m_screenScroller;  // passes over the pages that are inactive

    std::string m_currentVersionNumber;
    int m_contentPagesNumber = 1;
    std::vector<engine::Ref<engine::SceneObject>> m_pageList;
    int m_currentPageIndex = 0;
    engine::Event<int>::Token m_following;
};
