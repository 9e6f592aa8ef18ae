/*
 * Enters the gallery's classes in the engine's type registry, in one call that has to come before
 * anything looks them up there. The classes are template arguments, so the headers above must
 * define them; a new gallery class needs its header and its entry here.
 */
#include "game/client/gallery/gallery_types.h"

#include "game/client/gallery/dialogs.h"
#include "game/client/gallery/exhibits.h"
#include "game/client/gallery/lists.h"
#include "game/client/gallery/player.h"
#include "game/client/gallery/screens.h"
#include "game/client/gallery/widgets/demos.h"
#include "game/client/gallery/widgets/pages.h"

void RegisterGalleryTypes() {
    engine::TypeRegistry::Add<GalleryStart>();
    engine::TypeRegistry::Add<GalleryOverlay>();
    engine::TypeRegistry::Add<GalleryHomeScreen>();
    engine::TypeRegistry::Add<GalleryControlsScreen>();
    engine::TypeRegistry::Add<GalleryToast>();
    engine::TypeRegistry::Add<GalleryArtScreen>();
    engine::TypeRegistry::Add<GalleryListsScreen>();
    engine::TypeRegistry::Add<GalleryEmblemsScreen>();
    engine::TypeRegistry::Add<GalleryRival>();
    engine::TypeRegistry::Add<GalleryCard>();
    engine::TypeRegistry::Add<GalleryPicturesScreen>();
    engine::TypeRegistry::Add<GalleryMotionScreen>();
    engine::TypeRegistry::Add<GalleryPageIndex>();
    engine::TypeRegistry::Add<GalleryFlight>();
    engine::TypeRegistry::Add<GalleryDialogsScreen>();
    engine::TypeRegistry::Add<WidgetGallery, WidgetPage, WidgetPageTabs, WidgetWebScreen, WidgetEffectsScreen>();
    // Each number makes a class of its own out of the template, so an entry for one page doesn't
    // cover the next. A seventh page would need WidgetPageAt<6> here as well.
    engine::TypeRegistry::Add<WidgetPageAt<0>, WidgetPageAt<1>, WidgetPageAt<2>, WidgetPageAt<3>, WidgetPageAt<4>,
                              WidgetPageAt<5>>();
    engine::TypeRegistry::Add<TabsDemo, SectionsDemo, CounterDemo, CardDemo, HomeDemo, TooltipDemo, ProgressDemo,
                              PriceDemo>();
    engine::TypeRegistry::Add<GallerySignIn>();
    engine::TypeRegistry::Add<GalleryPlayerScreen>();
}
