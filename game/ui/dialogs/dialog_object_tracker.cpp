#include "game/ui/dialogs/dialog_object_tracker.h"

#include <algorithm>

void DialogsScene::Describe(engine::TypeBuilder<DialogsScene>& type) {
    type.Class<engine::Component>("DialogsScene");
}

void DialogObjectTracker::Describe(engine::TypeBuilder<DialogObjectTracker>& type) {
    type.Class<SceneSingleton>("DialogObjectTracker");
    type.Field("m_dialogDefinitions", &DialogObjectTracker::m_dialogDefinitions);
}

QM::AssetResource* DialogObjectTracker::TemplateFor(const DialogInstance<>& inst) {
    const auto found = std::ranges::find(m_dialogDefinitions, inst.DialogObjectName(), &QM::AssetResource::AssetName);
    return found == m_dialogDefinitions.end() ? nullptr : &*found;
}

UIDialog* DialogObjectTracker::GetDialog_Sync(const DialogInstance<>& inst) {
    if (IsBusy()) return nullptr;
    CleanupDialog();
    if (QM::AssetResource* const listed = TemplateFor(inst)) Create(listed->Load());
    return TrackedDialog();
}

void DialogObjectTracker::GetDialog_Async(const DialogInstance<>& inst, std::function<void(UIDialog*)> callback) {
    if (IsBusy()) return;
    CleanupDialog();
    m_creation = StartRoutine(CreateAsync(TemplateFor(inst), std::move(callback)));
}

engine::Routine DialogObjectTracker::CreateAsync(QM::AssetResource* listed, std::function<void(UIDialog*)> callback) {
    if (listed) {
        co_await listed->LoadASync();
        Create(listed->Asset());
    }
    if (callback) callback(TrackedDialog());
}

void DialogObjectTracker::Create(engine::Object* asset) {
    const UIDialog* const original = engine::ResourceAs<UIDialog>(asset);
    if (original) m_currentTrackedDialog = engine::Instantiate(*original, &sceneObject());
}

void DialogObjectTracker::CleanupDialog() {
    if (m_currentTrackedDialog) engine::Destroy(&m_currentTrackedDialog->sceneObject());
    m_currentTrackedDialog = nullptr;
}
