#pragma once

#include <memory>
#include <string>

#include "engine/content/content.h"
#include "game/ui/dialogs/dialog_instance.h"

// A skin for dialogs. Its name is all there is to it: that chooses their templates.
class UIStyle_Dialog : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<UIStyle_Dialog>& type);

    static constexpr const char* ResourcesFolderName = "DialogStyles";
    static constexpr const char* DefaultSkinName = "Default";
};

enum class DialogQueuePosition {
    FrontOfQueue,  // shown next
    BackOfQueue,
    BehindNext,  // after the one that is next, if there is one
};

// What a dialog shows, and how the screen behind it looks and sounds. A plain value.
template <>
class DialogDefinition_Base<> {
public:
    static void Describe(engine::TypeBuilder<DialogDefinition_Base>& type);

    static constexpr float c_defaultBGMaxAlpha = 1;
    static constexpr float c_defaultBGFadeInDur = 0.5f;

    explicit DialogDefinition_Base(bool preLocalized = false, engine::Ref<UIStyle_Dialog> skin = {},
                                   bool overrideBackgroundClosesDialog = false, bool backgroundClosesDialog = true,
                                   float backgroundMaxAlpha = c_defaultBGMaxAlpha,
                                   float backgroundFadeInDuration = c_defaultBGFadeInDur);
    virtual ~DialogDefinition_Base() = default;

    virtual DialogInstancePtr GetNewInstanceBase(DialogResultCallback callback) const = 0;

    // Whether it waits for the server, so that nobody can answer it once the session has ended.
    virtual bool EndsWithSession() const { return false; }

    std::string ClassName() const;
    // "DLG_Info" for the class DialogDefinition_Info; "DLG_Info_Frost" with the skin "Frost".
    std::string GetDialogObjectName() const;

    bool PreLocalized;  // its texts are final, not ids
    engine::Ref<UIStyle_Dialog> Skin;
    std::string AudioOnShow;
    std::string AudioMixerSnapshotID;
    float SnapshotTransitionTime = 1;
    bool OverrideBackgroundClosesDialog;  // the next holds, not the panel's own setting
    bool BackgroundClosesDialog;
    float BackgroundMaxAlpha;
    float BackgroundFadeInDuration;

protected:
    static void Enqueue(const DialogInstancePtr& instance, DialogQueuePosition queuePosition);
};

// Base of the definition of one kind.
template <class InstanceType>
class DialogDefinition_Base : public DialogDefinition_Base<> {
public:
    using DialogDefinition_Base<>::DialogDefinition_Base;

    std::shared_ptr<InstanceType> GetNewInstance(DialogResultCallback callback = {}) const {
        return std::make_shared<InstanceType>(std::move(callback),
                                              static_cast<const typename InstanceType::DefinitionType&>(*this));
    }

    DialogInstancePtr GetNewInstanceBase(DialogResultCallback callback) const final {
        return GetNewInstance(std::move(callback));
    }

    std::shared_ptr<InstanceType> EnqueueNow(
        DialogResultCallback callback = {},
        DialogQueuePosition queuePosition = DialogQueuePosition::FrontOfQueue) const {
        const std::shared_ptr<InstanceType> instance = GetNewInstance(std::move(callback));
        Enqueue(instance, queuePosition);
        return instance;
    }
};

// A definition as content. Those that code asks for by name lie in the resources folder "Dialogs".
class DialogDefinitionAsset_Base : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<DialogDefinitionAsset_Base>& type);

    virtual const DialogDefinition_Base<>& DefinitionBase() const = 0;
};

template <class DataType>
class DialogDefinitionAsset : public DialogDefinitionAsset_Base {
public:
    const DialogDefinition_Base<>& DefinitionBase() const override { return Definition; }
    operator const DataType&() const { return Definition; }

    DataType Definition;

protected:
    template <class Derived>
    static void DescribeAs(engine::TypeBuilder<Derived>& type, std::string name) {
        type.template Class<DialogDefinitionAsset_Base>(std::move(name));
        ENGINE_FIELDS(Definition);
    }
};
