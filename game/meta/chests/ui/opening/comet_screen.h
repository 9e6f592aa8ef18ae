#pragma once

#include <optional>
#include <string>

#include "game/core/messages/listening.h"
#include "game/core/services/asset_resource.h"
#include "game/meta/chests/model/opening/comet_screen_payload.h"
#include "game/meta/chests/opening/opening_comet.h"
#include "game/meta/chests/ui/opening/gacha_tap_sequence.h"
#include "game/meta/chests/ui/opening/stage/comet_3d_touch_controller.h"
#include "game/meta/chests/ui/summary/comet_summary_panel.h"
#include "game/ui/screens/base_screen.h"

// Opens one chest whose contents the server has decided: first the reveal, then the summary. CometScreenPayload shows
// it.
class CometScreen : public BaseScreen {
public:
    static void Describe(engine::TypeBuilder<CometScreen>& type);

    enum class ScreenState { Overview, TapSequence, Summary };

    static CometScreen* Instance();  // the one that was created last, or none
    static bool IsOpeningComet() { return OpeningComet::IsOpeningComet(); }
    static void ShowWithScreenManager(const CometScreenPayload& payload) {
        CometScreenPayload::ShowWithScreenManager(payload);
    }

    ScreenState CurrentScreenState() const { return m_screenState; }
    void SetScreenState(ScreenState state);
    void OnDoneButtonClicked();
    void GetAnotherComet();

    void GoBack() override;  // not during the reveal
    engine::Routine LoadExtras() override;
    engine::Routine UnLoadExtras() override;
    void OnShowStarted(const ScreenPayload& payload, StackInteraction stackInteraction) override;
    void OnShowCompleted(const ScreenPayload& payload, StackInteraction stackInteraction) override;
    void OnHideStarted(const ScreenPayload& payload, StackInteraction stackInteraction) override;
    void OnHideCompleted(const ScreenPayload& payload, StackInteraction stackInteraction) override;
    void OnCreated() override;
    void OnDestroyed() override;

private:
    engine::Routine StartOpening();
    engine::Routine GoBackAfterTransition();
    void PrepareOpening();
    void OnGachaSequenceEnded();
    void LeaveTapSequence();
    void CleanUpCurrentState();
    void BuyAnotherComet();

    engine::Ref<GachaTapSequence> m_gachaTapSequence;
    engine::Ref<Tweener> m_uiTweener;
    engine::Ref<CometSummaryPanel> m_cometSummary;
    QM::AssetResource m_openingStage;  // of the bundle "comet_screen"

    ScreenState m_screenState = ScreenState::Overview;
    std::optional<Comet3DSceneController::GachaOpeningInstance> m_currentGachaOpeningInstance;
    std::optional<CometScreenPayload> m_gachaPayload;
    UICostPtr m_displayedRebuyCost;
    std::string m_displayedOfferId;
    bool m_allCometScenesAreLoaded = false;
    engine::Ref<engine::SceneObject> m_cometScene;
    engine::Ref<Comet3DSceneController> m_comet3DSceneController;
    engine::Ref<Comet3DTouchController> m_comet3DTouchController;
    QM::Listening m_listening;
};
