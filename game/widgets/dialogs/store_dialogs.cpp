/*
 * Builds the dialog that shows a received reward and settles the tracked response behind it. The
 * definition carries the response's id from the caller to the instance, which marks it as resolved
 * on closing and not on opening. A response thus stays open as long as its dialog does.
 */
#include "game/widgets/dialogs/store_dialogs.h"

#include <utility>

#include "game/online/providers/claims/tracked_responses_provider.h"
#include "game/player/model/rewards/reward_item.h"

DialogInstance_RewardSuccess::DialogInstance_RewardSuccess(DialogResultCallback callback,
                                                           const DialogDefinition_RewardSuccess& definition)
    : DialogInstance(std::move(callback), definition) {}

// The base closes first. The id is read from the definition after that, so the definition must
// still exist then.
void DialogInstance_RewardSuccess::OnClose() {
    DialogInstance::OnClose();
    const std::string& id = Definition()->TrackedResponseId;
    // An empty id means that no response is tracked. The provider is asked for only if it exists,
    // as a dialog may close without one.
    if (!id.empty() && TrackedResponsesProvider::HasInstance())
        TrackedResponsesProvider::Instance()->MarkTrackedResponseAsResolved(id);
}

// The empty first argument is the skin; it selects the constructor below, so the members are set
// in one place.
DialogDefinition_RewardSuccess::DialogDefinition_RewardSuccess(std::string title, std::string subtitle,
                                                               std::vector<std::string> subtitleParameters,
                                                               std::string buttonLabel,
                                                               std::shared_ptr<RewardItem> reward,
                                                               std::string trackedResponseId)
    : DialogDefinition_RewardSuccess({}, std::move(title), std::move(subtitle), std::move(subtitleParameters),
                                     std::move(buttonLabel), std::move(reward), std::move(trackedResponseId)) {}

// The texts count as already localized. The reward is shared, so it lives at least as long as this
// definition.
DialogDefinition_RewardSuccess::DialogDefinition_RewardSuccess(engine::Ref<UIStyle_Dialog> skin, std::string title,
                                                               std::string subtitle,
                                                               std::vector<std::string> subtitleParameters,
                                                               std::string buttonLabel,
                                                               std::shared_ptr<RewardItem> reward,
                                                               std::string trackedResponseId)
    : DialogDefinition_Base(true, skin),
      Title(std::move(title)),
      Subtitle(std::move(subtitle)),
      SubtitleParameters(std::move(subtitleParameters)),
      ButtonLabel(std::move(buttonLabel)),
      Reward(std::move(reward)),
      TrackedResponseId(std::move(trackedResponseId)) {}
