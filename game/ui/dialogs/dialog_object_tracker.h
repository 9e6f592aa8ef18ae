#pragma once

#include <functional>
#include <vector>

#include "game/core/services/asset_resource.h"
#include "game/core/services/singleton.h"
#include "game/ui/dialogs/dialog.h"

// Marks the root of the scene of dialogs: a button below it is a dialog's.
class DialogsScene : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<DialogsScene>& type);
};

// Finds the template of a dialog, among those that it lists and in resources/Dialogs, and keeps the one object that was
// made from it, below its own.
class DialogObjectTracker : public QM::SceneSingleton<DialogObjectTracker> {
public:
    static void Describe(engine::TypeBuilder<DialogObjectTracker>& type);

    // Each destroys the object before. None where the template can't be had; while it is busy the first answers none,
    // and the second not at all.
    UIDialog* GetDialog_Sync(const DialogInstance<>& inst);
    void GetDialog_Async(const DialogInstance<>& inst, std::function<void(UIDialog*)> callback);
    void CleanupDialog();

    bool IsBusy() const { return !m_creation.IsDone(); }
    UIDialog* TrackedDialog() const { return m_currentTrackedDialog.Get(); }
    const std::vector<QM::AssetResource>& Templates() const { return m_dialogDefinitions; }

    void OnCreated() override { OnAwake(this); }

private:
    QM::AssetResource& TemplateFor(const DialogInstance<>& inst);
    engine::Routine CreateAsync(QM::AssetResource& listed, std::function<void(UIDialog*)> callback);
    void Create(engine::Object* asset);

    std::vector<QM::AssetResource> m_dialogDefinitions;

    engine::Ref<UIDialog> m_currentTrackedDialog;
    engine::RoutineHandle m_creation;
};
