/*
 * Carries attention marks from a manager to the elements that show them. ListenerCallback lets the
 * subclass fill m_toChangeDict, merges that into m_CTADict and sends OnCTAUpdate, on which
 * listening elements read their keys again. The way back is narrow: an element with a single key
 * marks it as seen when it is disabled.
 */
#include "game/ui/layout/call_to_action.h"

#include <algorithm>
#include <utility>

void CallToActionManager_QM::Describe(engine::TypeBuilder<CallToActionManager_QM>& type) {
    type.Class<QM::Singleton<CallToActionManager_QM>>("CallToActionManager_QM");
}

CallToActionManager_QM::CTAData CallToActionManager_QM::GetDataForKey(const std::string& key) const {
    const auto found = m_CTADict.find(key);
    return found == m_CTADict.end() ? CTAData{} : found->second;
}

void CallToActionManager_QM::ListenerCallback() {
    SetupDict();
    UpdateCTA();
    ApplyAndNotify();
}

void CallToActionManager_QM::ApplyAndNotify() {
    // Each entry replaces the old one whole, seen flag included, so a subclass has to carry that
    // flag over to keep it. The pending changes are emptied in the same step and aren't applied
    // twice.
    for (const auto& [key, data] : std::exchange(m_toChangeDict, {})) m_CTADict[key] = data;
    Messaging::Dispatch(Messages::OnCTAUpdate);
}

void CallToActionElement_QM::Describe(engine::TypeBuilder<CallToActionElement_QM>& type) {
    type.Class<engine::Component>("CallToActionElement_QM");
    ENGINE_FIELDS(ids, m_CTAObj, m_unseenObj);
}

void CallToActionElement_QM::UpdateCTA() {
    const auto dataOf = [](const std::string& id) {
        if (!CallToActionManager_QM::IsInstanceValid()) return CallToActionManager_QM::CTAData{};
        return CallToActionManager_QM::Instance()->GetDataForKey(id);
    };
    // Without ids nothing shows and m_isSeen is true; without a manager or an entry, a key counts
    // as neither showing nor seen.
    m_isShowing = std::ranges::any_of(ids, [&](const std::string& id) { return dataOf(id).m_isShowing; });
    m_isSeen = std::ranges::all_of(ids, [&](const std::string& id) { return dataOf(id).m_isSeen; });
    SetAppearance();
}

void CallToActionElement_QM::SetAppearance() {
    if (m_CTAObj) m_CTAObj->SetActive(m_isShowing);
    if (m_unseenObj && m_isShowing) m_unseenObj->SetActive(!m_isSeen);
}

void CallToActionElement_QM::AddListener() {
    m_listening.To(Messages::OnCTAUpdate, this, &CallToActionElement_QM::UpdateCTA);
}

void CallToActionElement_QM::RemoveListener() {
    m_listening.Stop();
}

void CallToActionElement_QM::OnEnabled() {
    AddListener();
    // Catches up on updates sent while it wasn't listening.
    UpdateCTA();
}

void CallToActionElement_QM::OnDisabled() {
    RemoveListener();
    if (ids.size() == 1 && CallToActionManager_QM::IsInstanceValid())
        CallToActionManager_QM::Instance()->SetSeen(ids.front());
}
