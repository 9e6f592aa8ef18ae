/*
 * Builds a row of pips from a template and marks the one for the current page. Init makes the row
 * and then goes through SetActivePageIndex, which is also the way to change pages later. A
 * different page count takes effect only after Reset.
 */
#include "game/widgets/navigation/tabs/pagination.h"

#include <utility>

#include "game/audio/playback/audio_controller.h"
#include "game/core/utilities/extension_methods.h"
#include "game/ui/text/data_binding.h"
#include "game/widgets/parts.h"

void PaginationPip::Describe(engine::TypeBuilder<PaginationPip>& type) {
    type.Class<engine::Component>("PaginationPip");
    ENGINE_FIELDS(m_selected);
    type.Operation("ToggleSelected", &PaginationPip::ToggleSelected);
}

void PaginationPip::ToggleSelected(bool enable) {
    ShowPart(m_selected, enable);
}

void PaginationGroup::Describe(engine::TypeBuilder<PaginationGroup>& type) {
    type.Class<engine::Component>("PaginationGroup");
    ENGINE_FIELDS(m_paginationPipsHolder, m_pipTemplate, m_audioOnNewPage);
    type.Member("m_currentPageNumber", &PaginationGroup::CurrentPageNumber);
    type.Operation("SetActivePageIndex", &PaginationGroup::SetActivePageIndex);
}

void PaginationGroup::Init(int pageCount, int initialActivePageIndex) {
    if (!std::exchange(m_init, true)) {
        QM::ExtensionMethods::DestroyActiveChildren(m_paginationPipsHolder.Get());
        // With one page the row stays empty, so SetActivePageIndex ignores each index and
        // CurrentPageNumber stays at 1.
        for (int page = 0; pageCount > 1 && page < pageCount; ++page) {
            PaginationPip& pip = engine::Instantiate(*m_pipTemplate, m_paginationPipsHolder.Get());
            pip.sceneObject().SetActive(true);
            pip.ToggleSelected(false);
            m_pips.emplace_back(pip);
        }
    }
    SetActivePageIndex(initialActivePageIndex);
}

void PaginationGroup::SetActivePageIndex(int newPageIndex) {
    // Before the first page is set, the optional is empty and equals no index, so page 0 gets
    // through. Setting the current page again plays no sound.
    if (newPageIndex < 0 || newPageIndex >= std::ssize(m_pips) || m_currentPageIndex == newPageIndex) return;
    if (m_currentPageIndex) m_pips[*m_currentPageIndex]->ToggleSelected(false);
    m_currentPageIndex = newPageIndex;
    m_pips[newPageIndex]->ToggleSelected(true);
    DataBinding::MarkChanged(*this);
    AudioController::Play(m_audioOnNewPage);
}

void PaginationGroup::Reset() {
    // The old index must go along with the pips, since it would otherwise point into the next row,
    // which may be shorter.
    m_currentPageIndex.reset();
    m_pips.clear();
    QM::ExtensionMethods::DestroyChildren(m_paginationPipsHolder.Get());
    m_init = false;
}
