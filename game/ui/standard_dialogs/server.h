/*
 * Declares the four parts of one dialog: the definition with its texts and timing, the asset that
 * stores such a definition, the instance that carries it, and the widget component that displays
 * it. Data runs from the definition, through the instance, into UIDialog_Server::Setup.
 */
#pragma once

#include <string>

#include "game/ui/dialogs/dialog.h"

// The instance names the definition and the dialog as template arguments, while the definition's
// base names the instance. These declarations break that circle.
class DialogDefinition_Server;
class UIDialog_Server;

class DialogInstance_Server : public DialogInstance<UIDialog_Server, DialogDefinition_Server> {
public:
    DialogInstance_Server(DialogResultCallback callback, const DialogDefinition_Server& definition);
    // With the definition of the loaded asset of that name, if there is one.
    DialogInstance_Server(DialogResultCallback callback, const std::string& definitionId);
};

// Blocks the screen while a request runs, and is seen only if that takes long. Its caller closes it.
class DialogDefinition_Server : public DialogDefinition_Base<DialogInstance_Server> {
public:
    static void Describe(engine::TypeBuilder<DialogDefinition_Server>& type);

    static constexpr float c_defaultContentFadeInDelay = 1;

    DialogDefinition_Server() : DialogDefinition_Server(false, "") {}
    // Only this constructor has default values. The longer ones want the delay and both background
    // values spelled out.
    DialogDefinition_Server(bool preLocalised, std::string bodyText, float delay = c_defaultContentFadeInDelay,
                            float backgroundMaxAlpha = c_defaultBGMaxAlpha,
                            float backgroundFadeInDuration = c_defaultBGFadeInDur);
    DialogDefinition_Server(bool preLocalised, std::string title, std::string subtitle, std::string bodyText,
                            std::string button1Text, std::string button2Text, float delay, float backgroundMaxAlpha,
                            float backgroundFadeInDuration);
    DialogDefinition_Server(engine::Ref<UIStyle_Dialog> skin, bool preLocalised, std::string title,
                            std::string subtitle, std::string bodyText, std::string button1Text,
                            std::string button2Text, float delay, float backgroundMaxAlpha,
                            float backgroundFadeInDuration);

    bool EndsWithSession() const override { return true; }

    std::string TitleStringID, SubtitleStringID, BodyStringID, Button1StringID, Button2StringID;
    // Has no initial value of its own, but each constructor ends in the one with the skin, which
    // sets it.
    float DelayBeforeTweenIn;
};

class DialogDefinitionAsset_Server : public DialogDefinitionAsset<DialogDefinition_Server> {
public:
    static void Describe(engine::TypeBuilder<DialogDefinitionAsset_Server>& type);
};

class UIDialog_Server : public UIDialog {
public:
    static void Describe(engine::TypeBuilder<UIDialog_Server>& type);

    void Setup(const DialogDefinition_Base<>& definition) override;
    void OnShow() override;

private:
    engine::Ref<UIText> m_title, m_subtitle, m_body, m_button1Text, m_button2Text;
    engine::Ref<engine::SceneObject> m_button1, m_button2, m_spinner;

    // Carries the definition's delay from Setup to OnShow. It is 0 until a matching definition has
    // been set up.
    float m_tweenInDelay = 0;
};
