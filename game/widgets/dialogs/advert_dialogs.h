#pragma once

#include <string>
#include <utility>

#include "game/ui/dialogs/dialog_definition.h"
#include "game/ui/dialogs/dialog_instance.h"

using DialogInstance_WatchAdvert = DialogInstance<class UIDialog_WatchAdvert, class DialogDefinition_WatchAdvert>;

// Offers an advert that makes a chest unlock sooner. The answer is "yes" for whoever wants to watch it. Its panel lies
// with the platform's services.
class DialogDefinition_WatchAdvert : public DialogDefinition_Base<DialogInstance_WatchAdvert> {
public:
    DialogDefinition_WatchAdvert(bool preLocalized, std::string title, std::string body, std::string reductionAmount,
                                 std::string gachaVisualId, engine::Ref<UIStyle_Dialog> skin = {})
        : DialogDefinition_Base(preLocalized, skin),
          Title(std::move(title)),
          Body(std::move(body)),
          ReductionAmount(std::move(reductionAmount)),
          GachaVisualId(std::move(gachaVisualId)) {}

    std::string Title, Body;
    std::string ReductionAmount;  // "25%"
    std::string GachaVisualId;    // how the chest looks
};
