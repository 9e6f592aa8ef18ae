#pragma once

#include <memory>
#include <string>

#include "engine/objects/scene_object.h"

namespace engine {

// Who calls the notices of components, and when: the frame loop runs its steps, content builds templates with it.
// Everything else goes through SceneObject, Component and Scenes.
class ObjectLife {
public:
    // --- Steps of a frame. What a component raises is logged, and the step goes on with the next one.
    static void FinishSceneLoads();
    static void RunStarted();  // whatever is enabled from here on waits for the next frame
    static void RunUpdates();
    static void RunAnimations();
    static void RunLateUpdates();
    static void RunDestructions();

    // --- Told to every active object's components
    static void NotifyPaused(bool paused);
    static void NotifyFocused(bool focused);
    static void NotifyQuit();
    static void NotifyLowMemory();

    // False once the component's object (or one above it) is inactive or being destroyed: no routine steps any more.
    static bool GetsSteps(const Component& component);

    // --- Templates: scene objects that lie in no scene and never get a notice. Whoever makes one ends its life with
    // DestroyNow(&root).
    static SceneObject& NewTemplateObject(std::string name);  // has a transform
    static SceneObject& NewOwnTemplate(std::string name);     // that one is ended by the next process reset
    // In the order of the calls. A kind of transform takes the place of the one that is there.
    static Component& AddTemplateComponent(SceneObject& object, const TypeInfo& type);
    static void SetTemplateParent(SceneObject& child, SceneObject& parent);  // as its last child

    // Keeps an object that was made at run time and belongs to no content file, until someone destroys it.
    static Object& Own(std::unique_ptr<Object> asset);

    class Inner;  // object_life_inner.h: for the other files of this folder
};

}  // namespace engine
