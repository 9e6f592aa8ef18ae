/*
 * Makes the classes of the canvas known to the type registry and gives the content format the two
 * functions it takes from here, one for placing and one for making sprites from files. It runs
 * straight through once called; a class added to the canvas later needs its own line in this list.
 */
#include "engine/canvas/canvas_types.h"

#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_group.h"
#include "engine/canvas/event_system.h"
#include "engine/canvas/image.h"
#include "engine/canvas/input_module.h"
#include "engine/canvas/layout_group.h"
#include "engine/canvas/mask.h"
#include "engine/canvas/paged_view.h"
#include "engine/canvas/placement.h"
#include "engine/canvas/raycaster.h"
#include "engine/canvas/scroll_view.h"
#include "engine/canvas/slider.h"
#include "engine/canvas/text_input.h"
#include "engine/canvas/toggle.h"
#include "engine/content/content_format.h"

namespace engine {

void RegisterCanvasTypes() {
    // Assigns the whole struct: members other than these two go back to their defaults, and what
    // was set in it earlier is lost.
    ContentFormat::Get() = {.place = PlaceOnCanvas, .makeSprite = Sprite::FromFile};

    TypeRegistry::Add<RectTransform>();
    // Added ahead of CanvasGroup, whose Describe names it as the base class.
    TypeRegistry::Add<CanvasComponent>();
    TypeRegistry::Add<Canvas>();
    TypeRegistry::Add<CanvasScaler>();
    TypeRegistry::Add<CanvasGroup>();

    TypeRegistry::Add<LayoutElement>();
    TypeRegistry::Add<HorizontalLayoutGroup>();
    TypeRegistry::Add<VerticalLayoutGroup>();
    TypeRegistry::Add<GridLayoutGroup>();
    TypeRegistry::Add<ContentFitter>();

    TypeRegistry::Add<Sprite>();
    TypeRegistry::Add<SpriteAtlas>();
    TypeRegistry::Add<FontAsset>();
    TypeRegistry::Add<Graphic>();
    TypeRegistry::Add<Image>();
    TypeRegistry::Add<RawImage>();
    TypeRegistry::Add<TextLabel>();
    TypeRegistry::Add<RectMask>();
    TypeRegistry::Add<ShapeMask>();

    TypeRegistry::Add<CanvasRaycaster>();
    TypeRegistry::Add<EventSystem>();
    TypeRegistry::Add<InputModule>();
    TypeRegistry::Add<Button>();
    TypeRegistry::Add<Toggle>();
    TypeRegistry::Add<ToggleGroup>();
    TypeRegistry::Add<Slider>();
    TypeRegistry::Add<TextInput>();
    TypeRegistry::Add<ScrollView>();
    TypeRegistry::Add<PagedView>();
}

}  // namespace engine
