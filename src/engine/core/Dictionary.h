#pragma once
// A map that keeps the order in which its keys came.

#include <stdexcept>
#include <unordered_map>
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

    // Puts a value under its key; a key that is there keeps its place.
    V& Set(const K& key, V value) {
        V& stored = (*this)[key];
        stored = std::move(value);
        return stored;
    }
    V& operator[](const K& key) {
        if (V* found = Find(key)) return *found;
        if (!index.empty() || entries.size() >= INDEX_FROM) {
            if (index.empty())
                for (std::size_t i = 0; i < entries.size(); ++i) index.emplace(entries[i].first, i);
            index.emplace(key, entries.size());
        }
        return entries.emplace_back(key, V{}).second;
    }
    // The value of a key, or null.
    V* Find(const K& key) { return const_cast<V*>(std::as_const(*this).Find(key)); }
    const V* Find(const K& key) const {
        if (!index.empty()) {
            auto found = index.find(key);
            return found == index.end() ? nullptr : &entries[found->second].second;
        }
        for (const Entry& entry : entries)
            if (entry.first == key) return &entry.second;
        return nullptr;
    }
    // The value of a key that must be there.
    const V& At(const K& key) const {
        if (const V* found = Find(key)) return *found;
        throw std::out_of_range("no such key in a dictionary");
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
            index.clear();
            if (entries.size() > INDEX_FROM)
                for (std::size_t k = 0; k < entries.size(); ++k) index.emplace(entries[k].first, k);
            return true;
        }
        return false;
    }
    void Clear() {
        entries.clear();
        index.clear();
    }

    std::size_t Size() const { return entries.size(); }
    bool IsEmpty() const { return entries.empty(); }
    // Keys must not be changed through these.
    auto begin() { return entries.begin(); }
    auto end() { return entries.end(); }
    auto begin() const { return entries.begin(); }
    auto end() const { return entries.end(); }
    bool operator==(const Dictionary& other) const { return entries == other.entries; }

private:
    static constexpr std::size_t INDEX_FROM = 16;  // below that, looking through them is faster
    std::vector<Entry> entries;
    std::unordered_map<K, std::size_t> index;  // empty while there are few
};
