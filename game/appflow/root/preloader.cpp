/*
 * Leads from the first scene to "Core" and supplies the earliest texts. Preloader loads that scene
 * when it starts; SceneHelper does so only if no CorvaneFSM exists yet. The texts form a table in
 * which an id's row number is also the index into each language's strings. PreloaderLocsTextID
 * fetches its row through GetString, which returns some text even when the lookup finds nothing.
 */
#include "game/appflow/root/preloader.h"

#include <algorithm>

#include "engine/base/process_state.h"
#include "engine/canvas/text_label.h"
#include "engine/objects/scene.h"
#include "game/appflow/states/corvane_fsm.h"

namespace {

constexpr const char* c_coreSceneName = "Core";

struct SceneHelpers {
    bool s_firstToLaunch = true;
};

}  // namespace

void SceneHelper::Describe(engine::TypeBuilder<SceneHelper>& type) {
    type.Class<engine::Component>("SceneHelper");
}

void SceneHelper::OnCreated() {
    // Without a machine, the exchange lets only the first helper load the scene, even if several
    // are created together. With one, the short circuit leaves the flag untouched. Any helper that
    // does not load removes its object.
    if (!CorvaneFSM::IsInstanceCreated() &&
        std::exchange(engine::ProcessState<SceneHelpers>().s_firstToLaunch, false)) {
        return engine::Scenes::Load(c_coreSceneName);
    }
    engine::Destroy(&sceneObject());
}

namespace QM {

void Preloader::Describe(engine::TypeBuilder<Preloader>& type) {
    type.Class<engine::Component>("QM.Preloader");
}

void Preloader::OnStarted() {
    engine::Scenes::Load(c_coreSceneName);
}

void PreloaderLanguage::Describe(engine::TypeBuilder<PreloaderLanguage>& type) {
    type.Record("QM.PreloaderLanguage");
    ENGINE_FIELDS(m_lang, m_strings);
}

void PreloaderLocs::Describe(engine::TypeBuilder<PreloaderLocs>& type) {
    type.Class<engine::Asset>("QM.PreloaderLocs");
    ENGINE_FIELDS(m_stringIds, m_languages);
}

PreloaderLocs* PreloaderLocs::GetInstance() {
    return engine::Resources::Load<PreloaderLocs>("PreloaderLocs");
}

std::string PreloaderLocs::GetString(const std::string& stringId) {
    // Once found, the language is kept, so a later change on the device has no effect on this
    // table.
    if (m_currentLanguage == Language::None) m_currentLanguage = Languages::GetSystemQMLanguage();
    if (m_stringIds.empty()) return "NO DATA";
    // With the ids "A" and "B", "B" gives row 1. An unknown "C" gives 2, the size of the list, and
    // is returned as it stands.
    const auto row = static_cast<std::size_t>(std::ranges::find(m_stringIds, stringId) - m_stringIds.begin());
    if (row == m_stringIds.size()) return stringId;

    const auto language = std::ranges::find(m_languages, m_currentLanguage, &PreloaderLanguage::GetLanguage);
    if (language == m_languages.end()) return "LANGUAGE NOT FOUND";
    // A language's list may be shorter than the list of ids, so the row is checked against it too.
    return row < language->GetStrings().size() ? language->GetStrings()[row] : "STRING LIST LENGTH MISMATCH!";
}

void PreloaderLocsTextID::Describe(engine::TypeBuilder<PreloaderLocsTextID>& type) {
    type.Class<engine::Component>("QM.PreloaderLocsTextID");
    ENGINE_FIELDS(m_TextID);
}

void PreloaderLocsTextID::OnStarted() {
    auto* const label = GetComponent<engine::TextLabel>();
    PreloaderLocs* const table = PreloaderLocs::GetInstance();
    if (label && table) label->SetText(table->GetString(m_TextID));
}

}  // namespace QM
