#include "game/frontend/account/whats_new_dialog.h"

#include <algorithm>

#include "game/core/data/version_number.h"
#include "game/core/text/text.h"
#include "game/frontend/whats_new/whats_new_manager.h"
#include "game/ui/text/data_binding.h"
#include "game/widgets/parts.h"

namespace {

// In the order of FeatureType.
constexpr const char* c_featureTypeLabels[] = {
    "",
    "STR_WHATS_NEW_GENERIC",
    "STR_WHATS_NEW_FEATURE",
    "STR_WHATS_NEW_EVENT",
    "STR_WHATS_NEW_DEAL",
    "STR_WHATS_NEW_UNIT",
    "STR_WHATS_NEW_UNIT_SUMMON",
    "STR_WHATS_NEW_UNIT_FLYING",
    "STR_WHATS_NEW_UNIT_RARE",
    "STR_WHATS_NEW_UNIT_EPIC",
    "STR_WHATS_NEW_UNIT_LEGENDARY",
    "STR_WHATS_NEW_UNIT_CHANGES",
    "STR_WHATS_NEW_UNIT_GENERAL",
};

template <class T>
bool PassesFilter(FilterAction action, const std::vector<T>& listed, T value) {
    if (action == FilterAction::None || listed.empty()) return true;
    return (std::ranges::find(listed, value) != listed.end()) == (action == FilterAction::ShowTo);
}

}  // namespace

const engine::EnumTable& EnumTableOf(FeatureType) {
    static constexpr engine::EnumMember members[] = {
        {"blank", 0},       {"newGeneric", 1},  {"newFeature", 2},        {"newEvent", 3},
        {"newDeal", 4},     {"newUnit", 5},     {"newSummon", 6},         {"newFlyingUnit", 7},
        {"newRareUnit", 8}, {"newEpicUnit", 9}, {"newLegendaryUnit", 10}, {"newUnitChanges", 11},
        {"newGeneral", 12}};
    static constexpr engine::EnumTable table{"FeatureType", members};
    return table;
}

const engine::EnumTable& EnumTableOf(FilterAction) {
    static constexpr engine::EnumMember members[] = {{"None", 0}, {"ShowTo", 1}, {"HideFrom", 2}};
    static constexpr engine::EnumTable table{"FilterAction", members};
    return table;
}

const engine::EnumTable& EnumTableOf(WhatsNew_ContentPage::PlatformFilter) {
    static constexpr engine::EnumMember members[] = {{"iOS", 0}, {"Android", 1}};
    static constexpr engine::EnumTable table{"PlatformFilter", members};
    return table;
}

// --- A page

void WhatsNew_ContentPage::Describe(engine::TypeBuilder<WhatsNew_ContentPage>& type) {
    type.Class<engine::Component>("WhatsNew_ContentPage");
    ENGINE_FIELDS(m_titleTextField, m_descriptionTextField, m_featureTypeTextField, m_readMoreButton,
                  m_pageBackgroundArt, m_pageForegroundArt, featureType, m_hideReadMoreButton, m_languageAction,
                  m_selectedLanguages, m_platformAction, m_selectedPlatforms, m_titleStringID, m_descriptionStringID);
}

void WhatsNew_ContentPage::OnCreated() {
    m_titleTextField->SetText(QM::Text::Get(m_titleStringID));
    m_descriptionTextField->SetText(QM::Text::Get(m_descriptionStringID));
    m_featureTypeTextField->SetText(QM::Text::GetIfNotNullOrEmpty(c_featureTypeLabels[static_cast<int>(featureType)]));
    if (m_pageForegroundArt && m_pageForegroundArt->GetSprite()) ShowPart(m_pageForegroundArt, true);
    if (m_hideReadMoreButton) ShowPart(m_readMoreButton, false);
}

bool WhatsNew_ContentPage::IsForThisPlayer() const {
    return PassesFilter(LanguagePageAction(), LanguageList(), QM::Languages::GetCurrentLanguage()) &&
           PassesFilter(PlatformPageAction(), PlatformList(), PlatformFilter::Android);
}

// --- The dialog

void UIDialog_WhatsNew::Describe(engine::TypeBuilder<UIDialog_WhatsNew>& type) {
    type.Class<UIDialog>("UIDialog_WhatsNew");
    ENGINE_FIELDS(m_paginationGroup, m_contentPagesHolder, m_screenScroller);
    type.Member("m_currentVersionNumber", &UIDialog_WhatsNew::m_currentVersionNumber);
    type.Member("m_contentPagesNumber", &UIDialog_WhatsNew::m_contentPagesNumber);
    type.Operation("OnContinueClicked", &UIDialog_WhatsNew::OnContinueClicked);
}

void UIDialog_WhatsNew::Setup(const DialogDefinition_Base<>& definition) {
    UIDialog::Setup(definition);
    m_currentVersionNumber = QM::VersionNumber::GetCurrentVersionNumberStr();
    SetupPageList();
    m_contentPagesNumber = static_cast<int>(m_pageList.size());
    m_currentPageIndex = 0;
    if (!m_pageList.empty()) {
        m_pageList.front()->SetActive(true);
        m_paginationGroup->Init(m_contentPagesNumber, 0);
    }
    m_following = m_screenScroller->OnMovementEnded().Add([this](int page) { FollowScroller(page); });
    DataBinding::MarkChanged(*this);
}

void UIDialog_WhatsNew::SetupPageList() {
    m_pageList.clear();
    for (int i = 0; i < m_contentPagesHolder->ChildCount(); ++i) {
        engine::SceneObject& page = m_contentPagesHolder->Child(i);
        const auto* const content = page.GetComponent<WhatsNew_ContentPage>();
        if (!content || content->IsForThisPlayer()) {
            m_pageList.emplace_back(page);
        } else {
            page.SetActive(false);
        }
    }
}

bool UIDialog_WhatsNew::IsEmpty() {
    SetupPageList();
    return m_pageList.empty();
}

void UIDialog_WhatsNew::FollowScroller(int page) {
    m_currentPageIndex = page;
    m_paginationGroup->SetActivePageIndex(page);
}

void UIDialog_WhatsNew::OnContinueClicked() {
    if (!IsCurrentlyVisible()) return;
    const int next = m_currentPageIndex + 1;
    if (next >= std::ssize(m_pageList)) return CloseDialog();  // also without any page: the start-up waits for it
    m_screenScroller->GoToPage(next);
    FollowScroller(next);
}

void UIDialog_WhatsNew::CloseDialog() {
    WhatsNewManager::ClearDisplayNewFeatures();
    WhatsNewManager::SaveShownVersionNumber();
    m_currentPageIndex = 0;
    m_paginationGroup->Reset();
    m_pageList.clear();
    m_screenScroller->OnMovementEnded().Remove(m_following);
    OnCloseClicked(CloseType::UIDialogManager);
}
