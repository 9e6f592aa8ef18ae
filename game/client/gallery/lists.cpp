#include "game/client/gallery/lists.h"

#include "engine/canvas/canvas.h"
#include "game/ui/input/drag_receiver.h"

void GalleryRival::Describe(engine::TypeBuilder<GalleryRival>& type) {
    type.Class<DataBindingView>("GalleryRival");
    type.Member("Rank", &GalleryRival::m_rank);
    type.Member("Name", &GalleryRival::m_name);
    type.Member("Trophies", &GalleryRival::m_trophies);
    type.Operation("Cheer", &GalleryRival::Cheer);
}

void GalleryRival::Set(int rank, std::string name, int trophies) {
    m_rank = rank;
    m_name = std::move(name);
    m_trophies = trophies;
    RefreshBindings();
}

void GalleryCard::Describe(engine::TypeBuilder<GalleryCard>& type) {
    type.Class<UIDraggable>("GalleryCard");
}

// Over everything else on its screen.
void GalleryCard::Begin() {
    m_slot = sceneObject().Parent();
    sceneObject().SetParent(&sceneObject().GetComponentAbove<engine::Canvas>()->sceneObject());
}

void GalleryCard::RespondToDrop(UIDragReceiver& receiver) {
    if (auto* const other = receiver.sceneObject().GetComponentBelow<GalleryCard>()) other->LieIn(*m_slot);
    LieIn(receiver.sceneObject());
    CancelDrag();
}

void GalleryCard::LieIn(engine::SceneObject& slot) {
    sceneObject().SetParent(&slot, engine::Keep::LocalValues);
    engine::RectTransform::Of(sceneObject())->SetAnchoredPosition({});
}

void GalleryListsScreen::Describe(engine::TypeBuilder<GalleryListsScreen>& type) {
    type.Class<BaseScreen>("GalleryListsScreen");
    type.Field("m_rows", &GalleryListsScreen::m_rows);
    type.Field("m_rowTemplate", &GalleryListsScreen::m_rowTemplate);
    type.Field("m_names", &GalleryListsScreen::m_names);
}

void GalleryListsScreen::OnCreated() {
    BaseScreen::OnCreated();
    constexpr int c_bestTrophies = 4820, c_gap = 263;
    for (int i = 0; i < std::ssize(m_names); ++i) {
        engine::Instantiate(*m_rowTemplate, m_rows.Get()).Set(i + 1, m_names[i], c_bestTrophies - i * c_gap);
    }
}
