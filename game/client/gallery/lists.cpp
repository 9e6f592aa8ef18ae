/*
 * Fills two pages with copies of a template and lets cards be dragged between slots. The list page
 * makes a row for each name and gives it made-up figures, which the row shows through its
 * bindings. The emblem page builds a code for each emblem out of its index. A dragged card leaves
 * its slot for the canvas, and then either returns to that slot or trades places at the one that
 * received it.
 */
#include "game/client/gallery/lists.h"

#include "engine/canvas/canvas.h"
#include "game/core/text/string_extension_methods.h"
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
    // The name comes by value because Cheer passes the row's own m_name: the move empties the
    // copy, not the member.
    m_name = std::move(name);
    m_trophies = trophies;
    RefreshBindings();
}

void GalleryCard::Describe(engine::TypeBuilder<GalleryCard>& type) {
    type.Class<UIDraggable>("GalleryCard");
}

// Over everything else on its screen.
void GalleryCard::Begin() {
    // Must be noted before the card changes its parent, since both End and a trade of places need
    // the old slot.
    m_slot = sceneObject().Parent();
    sceneObject().SetParent(&sceneObject().GetComponentAbove<engine::Canvas>()->sceneObject());
}

void GalleryCard::RespondToDrop(UIDragReceiver& receiver) {
    // The other card is sought before this one moves in, or the search could find this card
    // itself. The old slot is free for it, because Begin has taken this card out.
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
    ENGINE_FIELDS(m_rows, m_rowTemplate, m_names);
}

void GalleryListsScreen::OnCreated() {
    BaseScreen::OnCreated();
    constexpr int c_bestTrophies = 4820, c_gap = 263;
    for (int i = 0; i < std::ssize(m_names); ++i) {
        // Ranks count from 1. The second row gets 4820 - 263 = 4557 trophies and the nineteenth
        // 86; a twentieth would fall below zero.
        engine::Instantiate(*m_rowTemplate, m_rows.Get()).Set(i + 1, m_names[i], c_bestTrophies - i * c_gap);
    }
}

void GalleryEmblemsScreen::Describe(engine::TypeBuilder<GalleryEmblemsScreen>& type) {
    type.Class<BaseScreen>("GalleryEmblemsScreen");
    ENGINE_FIELDS(m_wall, m_template);
}

void GalleryEmblemsScreen::OnCreated() {
    BaseScreen::OnCreated();
    const GuildEmblemData& parts = GuildEmblemData::Instance();
    constexpr int c_hues = 32, c_shieldStep = 11, c_trimStep = 19;  // neighbours differ
    // Two rounds through the sigils, so each is seen twice with different company.
    for (int i = 0; i < 2 * parts.NumSigils(); ++i) {
        // Each part takes two hexadecimal digits. Given more than ten of each part, index 9 yields
        // shield 10, pattern 9, sigil 9 and the colours 99 % 32 = 3 and 171 % 32 = 11, so
        // "V1:0A0909030B00". The i / 8 shifts the shield by one every eight emblems, which keeps
        // it from running in step with the pattern. Both colour steps are odd, so each passes
        // through all 32 values before one returns.
        const std::string code =
            QM::Format("V1:{0:X2}{1:X2}{2:X2}{3:X2}{4:X2}00", (i + i / 8) % parts.NumShields(), i % parts.NumPatterns(),
                       i % parts.NumSigils(), i * c_shieldStep % c_hues, i * c_trimStep % c_hues);
        engine::Instantiate(*m_template, m_wall.Get()).SetEmblemConfig(code);
    }
    engine::Instantiate(*m_template, m_wall.Get()).SetEmblemConfig("V1:000000051301");  // the special effect
    engine::Instantiate(*m_template, m_wall.Get()).SetEmblemConfig({});                 // and who has no guild
}
