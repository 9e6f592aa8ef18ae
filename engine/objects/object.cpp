#include "engine/objects/object.h"

#include <memory>
#include <vector>

namespace engine {
namespace {

// References look into a slot long after its object is gone, so slots are never given back to the system.
class LifeSlots {
public:
    LifeSlot* Take() {
        if (m_free.empty()) Grow();
        LifeSlot* const slot = m_free.back();
        m_free.pop_back();
        return slot;
    }
    void GiveBack(LifeSlot* slot) { m_free.push_back(slot); }

private:
    static constexpr std::size_t SlotsAtOnce = 4096;

    void Grow() {
        m_blocks.push_back(std::make_unique<LifeSlot[]>(SlotsAtOnce));
        for (std::size_t i = SlotsAtOnce; i-- > 0;) m_free.push_back(&m_blocks.back()[i]);
    }

    std::vector<std::unique_ptr<LifeSlot[]>> m_blocks;
    std::vector<LifeSlot*> m_free;
};

// Never destroyed: objects may end as late as the process does.
LifeSlots& Slots() {
    static LifeSlots& slots = *new LifeSlots;
    return slots;
}

std::uint64_t NextId() {
    static std::uint64_t lastId = 1;  // an unset reference looks for 1
    return ++lastId;
}

}  // namespace

Object::Object() : m_id(NextId()), m_life(Slots().Take()) {
    m_life->objectId = m_id;
}

Object::~Object() {
    EndLife();
}

void Object::EndLife() {
    if (m_life->objectId != m_id) return;
    m_life->objectId = 0;
    Slots().GiveBack(m_life);
}

}  // namespace engine
