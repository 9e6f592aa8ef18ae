#include "game/client/gallery/gallery_types.h"

#include "game/client/gallery/dialogs.h"
#include "game/client/gallery/lists.h"
#include "game/client/gallery/screens.h"

void RegisterGalleryTypes() {
    engine::TypeRegistry::Add<GalleryStart>();
    engine::TypeRegistry::Add<GalleryOverlay>();
    engine::TypeRegistry::Add<GalleryHomeScreen>();
    engine::TypeRegistry::Add<GalleryControlsScreen>();
    engine::TypeRegistry::Add<GalleryToast>();
    engine::TypeRegistry::Add<GalleryArtScreen>();
    engine::TypeRegistry::Add<GalleryListsScreen>();
    engine::TypeRegistry::Add<GalleryRival>();
    engine::TypeRegistry::Add<GalleryCard>();
    engine::TypeRegistry::Add<GalleryDialogsScreen>();
}
