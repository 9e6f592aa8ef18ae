#pragma once

#include <string>

#include "engine/canvas/image.h"
#include "game/ui/dialogs/dialog_definition.h"
#include "game/ui/panels/panel.h"

class UIText;

class IGenericDialogUI {
public:
    virtual void DisplayInstance(DialogInstancePtr dialogInstance) = 0;
    virtual void Setup(const DialogDefinition_Base<>& dialogDefinition) = 0;

protected:
    ~IGenericDialogUI() = default;
};

// The panel of a dialog, on the root of its template: made when the dialog is shown, destroyed when it has tweened out.
// A kind derives from UIDialogOf.
class UIDialog : public UIPanel, public IGenericDialogUI {
public:
    static void Describe(engine::TypeBuilder<UIDialog>& type);

    enum class CloseType {
        UIDialogManager,  // whichever dialog is the current one
        CloseNow,         // its own, current or not
        CloseSelfIfVisible,
    };
    friend const engine::EnumTable& EnumTableOf(CloseType);

    // --- Called by the displayer, in this order
    void DisplayInstance(DialogInstancePtr instance) override;
    void Setup(const DialogDefinition_Base<>& definition) override;
    virtual void OnShow();
    void SetupBackground(engine::Image& imageToSetup);
    virtual void OnButtonPress(const std::string& /*buttonID*/) {}
    virtual void OnDismiss();  // once, as it begins to go

    bool DismissOnButtonPress() const { return m_dismissOnButtonPress; }
    bool DismissOnTapAnywhere() const { return m_dismissOnTapAnywhere; }
    bool DismissOnBackgroundTap() const { return m_dismissOnBackgroundTap; }
    int OverrideSortingOrder() const { return m_overrideSortingOrder; }

    // --- Closing. The first two answer with none.
    virtual void OnCloseClicked(CloseType closeType);
    void CloseNow() { OnCloseClicked(CloseType::CloseSelfIfVisible); }
    void CloseSelfIfVisible(const DialogChoice& choice = std::nullopt);
    bool IsCurrentlyVisible() const { return m_displayedInstance && m_displayedInstance->IsVisible(); }

protected:
    std::string Localize(const std::string& strId) const;  // as the definition wants it; "" stays ""

    // Each leaves alone what the template doesn't have, and hides what has nothing to show.
    static void PopulateText(const engine::Ref<UIText>& textObject, const std::string& text);  // never hidden
    static void PopulateOptionalText(const engine::Ref<UIText>& textObject, const std::string& text);
    static void PopulateOptionalText(const engine::Ref<UIText>& textObject,
                                     const engine::Ref<engine::SceneObject>& holder, const std::string& text);
    static void PopulateOptionalImage(const engine::Ref<engine::Image>& image,
                                      engine::Ref<engine::Sprite> spriteOrNull);
    static void ShowIf(const engine::Ref<engine::SceneObject>& object, bool shown);

    DialogInstancePtr m_displayedInstance;

private:
    void SortByOwnCanvas();

    bool m_showBackground = true;
    engine::Ref<engine::Sprite> m_backgroundSprite;
    bool m_backgroundBlocksInput = true;
    bool m_backgroundClosesDialog = false;
    std::string m_audioOnShow = "UI_Dialog_Show";
    std::string m_audioOnDismiss = "UI_Dialog_Dismiss";
    bool m_dismissOnButtonPress = false;
    bool m_dismissOnTapAnywhere = false;
    bool m_dismissOnBackgroundTap = false;  // only told: what closes it is m_backgroundClosesDialog
    int m_overrideSortingOrder = 0;         // 0: that of all dialogs

    // From the definition.
    bool m_prelocalizedStrings = false;
    float m_backgroundMaxAlpha = 1;
    float m_backgroundFadeInDuration = 0.5f;
};

// Base of the panel of one kind of dialog, which fills in its texts and pictures from the kind's definition.
template <class DefinitionType>
class UIDialogOf : public UIDialog {
public:
    void Setup(const DialogDefinition_Base<>& definition) final {
        UIDialog::Setup(definition);
        if (const auto* const own = dynamic_cast<const DefinitionType*>(&definition)) Fill(*own);
    }

protected:
    virtual void Fill(const DefinitionType& definition) = 0;
};
