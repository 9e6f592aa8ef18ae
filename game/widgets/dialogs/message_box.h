#pragma once

#include <functional>
#include <string>

#include "engine/objects/component.h"
#include "engine/types/type_info.h"
#include "game/ui/input/buttons/button.h"
#include "game/ui/text/ui_text.h"

// A question inside a panel. It is no queued dialog, and answers through its own callback.
class UIMessageBox : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<UIMessageBox>& type);

    enum class Result { OK, Cancel };
    using ResultCallback = std::function<void(Result)>;

    // A button without a text is hidden.
    void Show(const std::string& titleTextId, const std::string& bodyTextId, const std::string& okButtonTextId,
              const std::string& cancelButtonTextId, ResultCallback callback = {}, bool preLocalized = false);
    void OnOKButtonPressed() { Complete(Result::OK); }
    void OnCancelButtonPressed() { Complete(Result::Cancel); }

private:
    void Complete(Result result);

    engine::Ref<UIText> m_title, m_bodyText;
    engine::Ref<UIButton_Cor> m_okButton, m_cancelButton;
    ResultCallback m_callback;
};
