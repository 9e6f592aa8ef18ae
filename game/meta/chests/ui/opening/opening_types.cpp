/*
 * Adds the components of the chest opening to the engine's type registry: the screen and its
 * panel, the tap sequence with its stages and cards, and what belongs to the 3D scene. A new
 * component of this kind needs its place in one of these lists; OpenableGachaMapping, a record,
 * has none.
 */
#include "game/meta/chests/ui/opening/opening_types.h"

#include "game/meta/chests/ui/opening/comet_overview_panel.h"
#include "game/meta/chests/ui/opening/comet_screen.h"
#include "game/meta/chests/ui/opening/stage/comet_open_3d.h"
#include "game/meta/chests/ui/opening/stage/comet_vfx.h"
#include "game/meta/chests/ui/opening/stage/gacha_3d_item_display.h"
#include "game/meta/chests/ui/opening/stage/gacha_chest_audio.h"

void RegisterChestOpeningTypes() {
    engine::TypeRegistry::Add<CometScreen, CometOverviewPanel>();
    engine::TypeRegistry::Add<GachaTapSequence, GachaTapSequenceStage, GachaSequenceUnitView,
                              GachaSequenceCardAspectRatio>();
    engine::TypeRegistry::Add<Comet3DSceneController, Comet3DTouchController, CometCameraController, CometOpen3D>();
    engine::TypeRegistry::Add<Comet3D, CometVFX, CometCrucible, CometExtractor, GachaChestAudio, GachaChestAudioParent,
                              Gacha3DItemDisplay>();
}
