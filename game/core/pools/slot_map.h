#pragma once

#include <algorithm>
#include <bit>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <iterator>
#include <utility>
#include <vector>

namespace QM {

// A map walked in the order in which its keys were added. A removed key leaves its place free: the next new key takes
// the place freed last. Clear begins again at the first place.
// A walk stands adding and removing; a pointer to a value lasts until the next new key.
template <class Key, class Value, class Hash = std::hash<Key>>
class SlotMap {
    template <class Map, class V>
    class Walk;

public:
    template <class K>
    Value* Find(const K& key) {
        const int place = PlaceOf(key);
        return place == kNone ? nullptr : &m_slots[place].value;
    }
    template <class K>
    const Value* Find(const K& key) const {
        return const_cast<SlotMap*>(this)->Find(key);
    }
    template <class K>
    bool Contains(const K& key) const {
        return PlaceOf(key) != kNone;
    }

    // The key's value; a new key gets an empty one.
    template <class K>
    Value& operator[](K&& key) {
        const int place = PlaceOf(key);
        return m_slots[place == kNone ? Add(Key(std::forward<K>(key))) : place].value;
    }

    template <class K>
    bool Remove(const K& key) {
        const int place = PlaceOf(key);
        if (place == kNone) return false;
        if (IsIndexed()) Unlink(place);
        // Both are moved out first: what they own may use this map while it dies.
        const Slot removed = std::exchange(m_slots[place], Slot{{}, {}, m_lastFreed, false});
        m_lastFreed = place;
        --m_count;
        return true;
    }

    void Clear() { const SlotMap removed = std::exchange(*this, SlotMap()); }

    std::size_t Count() const { return m_count; }
    bool IsEmpty() const { return m_count == 0; }

    // for (auto [key, value] : map)
    auto begin() { return Walk<SlotMap, Value>(*this); }
    auto begin() const { return Walk<const SlotMap, const Value>(*this); }
    std::default_sentinel_t end() const { return {}; }

private:
    static constexpr int kNone = -1;
    static constexpr std::size_t kSearchedInOrder = 8;  // more places than this are found by hash

    struct Slot {
        Key key{};
        Value value{};
        int next = kNone;  // in use: the next place with the same hash; free: the one freed before
        bool used = false;
    };

    template <class Map, class V>
    class Walk {
    public:
        explicit Walk(Map& map) : m_map(map) { SkipFree(); }
        std::pair<const Key&, V&> operator*() const {
            auto& slot = m_map.m_slots[m_place];
            return {slot.key, slot.value};
        }
        Walk& operator++() {
            ++m_place;
            SkipFree();
            return *this;
        }
        bool operator==(std::default_sentinel_t) const { return m_place >= m_map.m_slots.size(); }

    private:
        void SkipFree() {
            while (m_place < m_map.m_slots.size() && !m_map.m_slots[m_place].used) ++m_place;
        }
        Map& m_map;
        std::size_t m_place = 0;
    };

    bool IsIndexed() const { return !m_firstWithHash.empty(); }

    template <class K>
    int& FirstWithHashOf(const K& key) {
        // The multiplication spreads keys whose hashes differ in few bits only.
        const std::uint64_t spread = std::uint64_t{Hash{}(key)} * 0x9E3779B97F4A7C15u;
        return m_firstWithHash[spread >> (64 - std::countr_zero(m_firstWithHash.size()))];
    }

    template <class K>
    int PlaceOf(const K& key) const {
        if (IsIndexed()) {
            int place = const_cast<SlotMap*>(this)->FirstWithHashOf(key);
            while (place != kNone && !(m_slots[place].key == key)) place = m_slots[place].next;
            return place;
        }
        for (std::size_t place = 0; place < m_slots.size(); ++place) {
            if (m_slots[place].used && m_slots[place].key == key) return static_cast<int>(place);
        }
        return kNone;
    }

    int Add(Key key) {
        int place = m_lastFreed;
        if (place == kNone) {
            place = static_cast<int>(m_slots.size());
            m_slots.emplace_back();
        } else {
            m_lastFreed = m_slots[place].next;
        }
        Slot& slot = m_slots[place];
        slot.key = std::move(key);
        slot.next = kNone;
        slot.used = true;
        ++m_count;
        if (m_slots.size() > std::max(kSearchedInOrder, m_firstWithHash.size())) {
            IndexAll();
        } else if (IsIndexed()) {
            Link(place);
        }
        return place;
    }

    void IndexAll() {
        m_firstWithHash.assign(std::bit_ceil(m_slots.size() * 2), kNone);
        for (std::size_t place = 0; place < m_slots.size(); ++place) {
            if (m_slots[place].used) Link(static_cast<int>(place));
        }
    }

    void Link(int place) { m_slots[place].next = std::exchange(FirstWithHashOf(m_slots[place].key), place); }

    void Unlink(int place) {
        int* link = &FirstWithHashOf(m_slots[place].key);
        while (*link != place) link = &m_slots[*link].next;
        *link = m_slots[place].next;
    }

    std::vector<Slot> m_slots;
    std::vector<int> m_firstWithHash;  // empty, or a power of two of them
    int m_lastFreed = kNone;
    std::size_t m_count = 0;
};

}  // namespace QM
