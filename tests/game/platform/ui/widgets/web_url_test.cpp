/*
 * Loads an object whose toggler asks a locally served address, and checks that its child News is
 * active for a page that answers 200 and inactive for one that answers 404. With no fixture around
 * it, the test registers the types, opens the content and resets the process itself.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/base/reset.h"
#include "engine/content/asset_bundle.h"
#include "engine/objects/scene_object.h"
#include "engine/time/loop.h"
#include "game/client/game_types.h"
#include "services/web_request.h"

namespace {

TEST(SceneObjectTogglerWebURL, ShowsItsObjectsWhereTheAddressAnswers) {
    RegisterGameTypes();
    engine::Content::Open();
    services::WebRequest::ServeLocally([](std::string_view target) -> services::WebResponse {
        return {target == "/here" ? 200 : 404, "", ""};
    });
    std::vector<bool> shown;
    for (const char* const page : {"here", "gone"}) {
        // Each page gets a bundle of its own name, with the page's address spliced into the JSON,
        // so that Load below finds the object that asks for this page.
        engine::AssetBundle::Open(page,
                                  {{"resources/" + std::string(page) + ".json",
                                    R"({"components": [{"class": "SceneObjectTogglerWebURL", "m_url": ")" +
                                        std::string(services::c_localFileAddress) + page +
                                        R"(", "m_objectsToToggle": ["./News"]}], "children": [{"name": "News"}]})"}});
        engine::SceneObject& object = engine::Instantiate(*engine::Resources::Load<engine::SceneObject>(page));
        // Five frames of 0.1 seconds leave the request time to be answered before News is looked
        // at.
        for (int frame = 0; frame < 5; ++frame) engine::Loop::RunFrame(0.1);
        shown.push_back(object.FindChild("News")->IsActive());
    }
    EXPECT_THAT(shown, testing::ElementsAre(true, false));
    engine::ResetProcess();
}

}  // namespace
