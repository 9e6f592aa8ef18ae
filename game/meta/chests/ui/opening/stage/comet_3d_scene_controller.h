/*
 * Declares the stage on which a chest is opened, and the record of one opening. The controller
 * holds two pairs of a locator and a scene, one for the Chest style and one for the rest, and the
 * table that leads from a look to its setup. GachaOpeningInstance joins such a setup with the
 * awarded contents, and carries two flags that start from whether the client's inventory has the
 * chest already.
 */
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/objects/scene_object.h"
#include "engine/objects/transform.h"
#include "game/meta/chests/model/opening/comet_screen_payload.h"
#include "game/meta/chests/opening/gacha_opening.h"

// Knows how each look of a chest opens, and puts its model onto the stage.
class Comet3DSceneController : public engine::Component {
public:
    static void Describe(engine::TypeBuilder<Comet3DSceneController>& type);

    struct OpenableGachaMapping {
        static void Describe(engine::TypeBuilder<OpenableGachaMapping>& type);

        std::vector<GachaVisualType> GachaTypes;
        Gacha3DOpeningSetup GachaOpeningDef;
    };

    // One opening of one chest.
    struct GachaOpeningInstance {
        GachaOpeningInstance(const std::string& boxType, GachaVisualType visualType, GachaAwarded awarded,
                             bool alreadyInClientInventory, Gacha3DOpeningSetup openingSetup)
            : OpeningSetup(std::move(openingSetup)),
              GachaDetails(boxType, visualType, std::move(awarded), alreadyInClientInventory) {}
        GachaOpeningInstance(const std::string& boxType, const std::string& visualTypeName, GachaAwarded awarded,
                             bool alreadyInClientInventory, Gacha3DOpeningSetup openingSetup)
            : OpeningSetup(std::move(openingSetup)),
              GachaDetails(boxType, visualTypeName, std::move(awarded), alreadyInClientInventory) {}

        Gacha3DOpeningSetup OpeningSetup;
        AwardableGachaBox GachaDetails;
        // Members are initialised in the order of their declaration, so these two must stay below
        // GachaDetails, from which they read. They begin alike but are separate, so that one can
        // change without the other.
        bool BalancesHoldIt = GachaDetails.AlreadyInClientInventory;
        bool InventoryHoldsIt = GachaDetails.AlreadyInClientInventory;
    };

    // Announces the next opening.
    static void PrewarmSceneForGachaType(std::optional<GachaVisualType> gachaType);

    // The first of the mappings that lists the look, else the fallback.
    const Gacha3DOpeningSetup& LookupGachaOpeningSetup(GachaVisualType gachaType) const;
    const Gacha3DOpeningSetup& LookupGachaOpeningSetup(const std::string& visualTypeName) const;

    // In the place of the last one; none when the bundle lacks it.
    engine::SceneObject* InstantiateAndSetupGachaBox(const Gacha3DOpeningSetup& setup,
                                                     const CometScreenPayload& payload);
    static engine::SceneObject* InstantiateGachaFromBundle(const std::string& assetName, engine::Transform& holder);

    // The announcement is kept for the whole process and would outlive the controller if it
    // weren't withdrawn here. One made for the next chest before this runs is withdrawn too.
    void OnDestroyed() override { PrewarmSceneForGachaType(std::nullopt); }

private:
    engine::Ref<engine::Transform> m_cometLocator, m_nonCometLocator;
    engine::Ref<engine::SceneObject> m_comet3dScene, m_nonComet3dScene;
    std::vector<OpenableGachaMapping> m_openableGachaDefinitionMappings;
    Gacha3DOpeningSetup m_defaultFallbackOpeningSetup;
};
