#pragma once

#include "engine/canvas/pointer_event.h"
#include "game/ui/input/draggable.h"
#include "game/ui/screens/base_screen.h"
#include "game/ui/text/data_binding.h"
#include "game/widgets/display/emblem/guild_emblem_display.h"

// One row of a bound list: its labels are filled by bindings alone.
class GalleryRival : public DataBindingView {
public:
    static void Describe(engine::TypeBuilder<GalleryRival>& type);
    void Set(int rank, std::string name, int trophies);
    void Cheer() { Set(m_rank, m_name, m_trophies + 1); }

private:
    int m_rank = 0;
    std::string m_name;
    int m_trophies = 0;
};

// Stays in the slot on which it is dropped, and changes places with a card that lies there.
class GalleryCard : public UIDraggable, public engine::PointerDownHandler {
public:
    static void Describe(engine::TypeBuilder<GalleryCard>& type);
    void OnPointerDown(engine::PointerEvent& /*event*/) override { ActivateAndBeginDrag(); }

    void Begin() override;
    void End() override { LieIn(*m_slot); }
    void RespondToDrop(UIDragReceiver& receiver) override;

private:
    void LieIn(engine::SceneObject& slot);

    engine::Ref<engine::SceneObject> m_slot;
};

class GalleryListsScreen : public BaseScreen {
public:
    static void Describe(engine::TypeBuilder<GalleryListsScreen>& type);
    void OnCreated() override;

private:
    engine::Ref<engine::SceneObject> m_rows;
    engine::Ref<GalleryRival> m_rowTemplate;
    std::vector<std::string> m_names;
};

// A wall of emblems, on which each part of them hangs somewhere.
class GalleryEmblemsScreen : public BaseScreen {
public:
    static void Describe(engine::TypeBuilder<GalleryEmblemsScreen>& type);
    void OnCreated() override;

private:
    engine::Ref<engine::SceneObject> m_wall;
    engine::Ref<GuildEmblemDisplay> m_template;
};
