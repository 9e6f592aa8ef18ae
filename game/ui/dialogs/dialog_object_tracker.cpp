/*
 * Tracks at most one dialog object. A request destroys the tracked object, finds or lists the
 * template under the dialog's name, loads it and instantiates it below the tracker's own scene
 * object. The synchronous and the asynchronous path share the template list and the tracked
 * reference, and both turn back while a creation routine is running.
 */
#include "game/ui/dialogs/dialog_object_tracker.h"

#include <algorithm>

void DialogsScene::Describe(engine::TypeBuilder<DialogsScene>& type) {
    type.Class<engine::Component>("DialogsScene");
}

void DialogObjectTracker::Describe(engine::TypeBuilder<DialogObjectTracker>& type) {
    type.Class<SceneSingleton>("DialogObjectTracker");
    ENGINE_FIELDS(m_dialogDefinitions);
}

// It stays where it is until the tracker is asked for the next one.
QM::AssetResource& DialogObjectTracker::TemplateFor(const DialogInstance<>& inst) {
    const std::string name = inst.DialogObjectName();
    const auto found = std::ranges::find(m_dialogDefinitions, name, &QM::AssetResource::AssetName);
    if (found != m_dialogDefinitions.end()) return *found;
    return m_dialogDefinitions.emplace_back(QM::AssetResource::OfFile("resources/Dialogs/" + name));
}

UIDialog* DialogObjectTracker::GetDialog_Sync(const DialogInstance<>& inst) {
    if (IsBusy()) return nullptr;
    CleanupDialog();
    Create(TemplateFor(inst).Load());
    return TrackedDialog();
}

void DialogObjectTracker::GetDialog_Async(const DialogInstance<>& inst, std::function<void(UIDialog*)> callback) {
    if (IsBusy()) return;
    CleanupDialog();
    m_creation = StartRoutine(CreateAsync(TemplateFor(inst), std::move(callback)));
}

// The reference points into m_dialogDefinitions, whose elements can move when it grows. It holds
// across the wait because both requests return while busy, before TemplateFor could append.
engine::Routine DialogObjectTracker::CreateAsync(QM::AssetResource& listed, std::function<void(UIDialog*)> callback) {
    co_await listed.LoadASync();
    Create(listed.Asset());
    if (callback) callback(TrackedDialog());
}

void DialogObjectTracker::Create(engine::Object* asset) {
    const UIDialog* const original = engine::ResourceAs<UIDialog>(asset);
    // An asset that is no UIDialog leaves the reference null, as CleanupDialog set it, and null is
    // then what the caller gets.
    if (original) m_currentTrackedDialog = engine::Instantiate(*original, &sceneObject());
}

void DialogObjectTracker::CleanupDialog() {
    if (m_currentTrackedDialog) engine::Destroy(&m_currentTrackedDialog->sceneObject());
    m_currentTrackedDialog = nullptr;
}
