#pragma once
// A map that keeps its keys in insertion order.

#include <bit>
#include <cstdint>
#include <functional>
#include <stdexcept>
#include <utility>
#include <vector>

template <class K, class V>
class Dictionary {
public:
    using Entry = std::pair<K, V>;

    Dictionary() = default;
    Dictionary(std::initializer_list<Entry> list) {
        for (const Entry& entry : list) Set(entry.first, entry.second);
    }

    // Sets the value of a key. An existing key keeps its position.
    V& Set(const K& key, V value) {
        V& stored = (*this)[key];
        stored = std::move(value);
        return stored;
    }
    V& operator[](const K& key) {
        if (V* found = Find(key)) return *found;
        V& added = entries.emplace_back(key, V{}).second;
        if (entries.size() * 2 > slots.size())
            Index();
        else  // not SlotOf(key): `key` may refer to one of the entries, which have moved
            slots[SlotOf(entries.back().first)] = std::uint32_t(entries.size() - 1);
        return added;
    }
    // The value of a key, or null.
    V* Find(const K& key) { return const_cast<V*>(std::as_const(*this).Find(key)); }
    const V* Find(const K& key) const {
        if (!slots.empty()) {
            const std::uint32_t place = slots[SlotOf(key)];
            return place == FREE ? nullptr : &entries[place].second;
        }
        for (const Entry& entry : entries)
            if (entry.first == key) return &entry.second;
        return nullptr;
    }
    // The value of a key; throws if there is none.
    const V& At(const K& key) const {
        if (const V* found = Find(key)) return *found;
        throw std::out_of_range("the dictionary doesn't have this key");
    }
    V Get(const K& key, V fallback = V{}) const {
        const V* found = Find(key);
        return found ? *found : std::move(fallback);
    }
    bool Contains(const K& key) const { return Find(key) != nullptr; }
    bool Remove(const K& key) {
        for (std::size_t i = 0; i < entries.size(); ++i) {
            if (!(entries[i].first == key)) continue;
            entries.erase(entries.begin() + std::ptrdiff_t(i));
            Index();
            return true;
        }
        return false;
    }
    void Clear() {
        entries.clear();
        slots.clear();
    }

    std::size_t Size() const { return entries.size(); }
    bool IsEmpty() const { return entries.empty(); }
    // Don't change keys through these iterators.
    auto begin() { return entries.begin(); }
    auto end() { return entries.end(); }
    auto begin() const { return entries.begin(); }
    auto end() const { return entries.end(); }
    bool operator==(const Dictionary& other) const { return entries == other.entries; }

private:
    static constexpr std::size_t INDEXED_FROM = 17;  // entries; with fewer, a linear search is faster
    static constexpr std::uint32_t FREE = std::uint32_t(-1);

    // The key's slot in the hash table, or the free slot where it belongs.
    std::size_t SlotOf(const K& key) const {
        const std::size_t hash = std::hash<K>()(key) * 0x9E3779B97F4A7C15u;  // spreads neighbouring keys
        std::size_t slot = hash >> std::countl_zero(slots.size() - 1);
        while (slots[slot] != FREE && !(entries[slots[slot]].first == key)) slot = (slot + 1) % slots.size();
        return slot;
    }
    void Index() {
        slots.clear();
        if (entries.size() < INDEXED_FROM) return;
        slots = std::vector(std::bit_ceil(entries.size() * 4), FREE);
        for (std::uint32_t place = 0; place < entries.size(); ++place)
            slots[SlotOf(entries[place].first)] = place;
    }

    std::vector<Entry> entries;
    std::vector<std::uint32_t> slots;  // hash table of indices into `entries`; empty below INDEXED_FROM
};
