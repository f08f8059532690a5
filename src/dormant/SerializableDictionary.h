#pragma once
// Dictionaries for settings. They keep the order of their keys and differ in their JSON format. All but the
// last can also be read from the formats of a plain Dictionary: an object, or a list of [key, value].

#include "engine/scene/Resources.h"
#include "utils/CustomDebug.h"

// {"keyData": [...], "valueData": [...]}. Surplus elements of the longer list are ignored. If a key is
// repeated, its last value counts.
template <class K, class V>
class LoomSerializedDictionary : public Dictionary<K, V> {
public:
    using Dictionary<K, V>::Dictionary;
};

// {"keyDataStorage": [{"Key": ..., "Value": object}, ...]}. Each value is a list of objects, stored as one
// record per object. Keys with an empty list aren't stored.
template <class K, class List = std::vector<Ref<SceneObject>>>
class LoomSerializedSceneObjectListValueDictionary : public Dictionary<K, List> {
public:
    using Dictionary<K, List>::Dictionary;
};

namespace Modules::General {

// {"keysList": [...], "valuesList": [...]}. Changes at run time aren't stored.
template <class K, class V>
class SerializableDictionary {
public:
    std::vector<K> Keys() const {
        std::vector<K> keys;
        for (const auto& [key, _] : dictionary) keys.push_back(key);
        return keys;
    }
    std::vector<V> Values() const {
        std::vector<V> values;
        for (const auto& [_, value] : dictionary) values.push_back(value);
        return values;
    }
    const V& Item(const K& key) const { return dictionary.At(key); }
    V Item(const K& key, V defaultValue) const { return dictionary.Get(key, std::move(defaultValue)); }
    void SetItem(const K& key, V value) { dictionary.Set(key, std::move(value)); }
    int Count() const { return int(dictionary.Size()); }
    const V* TryGetValue(const K& key) const { return dictionary.Find(key); }  // or null
    void Add(const K& key, V value) {
        if (ContainsKey(key)) throw std::invalid_argument("the key is in the dictionary already");
        SetItem(key, std::move(value));
    }
    void Clear() { dictionary.Clear(); }
    bool Remove(const K& key) { return dictionary.Remove(key); }
    bool ContainsKey(const K& key) const { return dictionary.Contains(key); }
    bool ContainsValue(const V& value) const {
        return std::any_of(begin(), end(), [&](const auto& entry) { return entry.second == value; });
    }
    auto begin() const { return dictionary.begin(); }
    auto end() const { return dictionary.end(); }

private:
    friend struct Value<SerializableDictionary>;
    std::vector<K> keysList;
    std::vector<V> valuesList;
    Dictionary<K, V> dictionary;
};

}  // namespace Modules::General

template <class K, class V>
class SerializablePairBase {
public:
    virtual ~SerializablePairBase() = default;
    virtual const K& PairKey() const = 0;
    virtual const V& PairValue() const = 0;
};

template <class K, class V>
class SerializablePair : public SerializablePairBase<K, V> {
public:
    RECORD(SerializablePair, pairKey, pairValue)
    const K& PairKey() const override { return pairKey; }
    const V& PairValue() const override { return pairValue; }

private:
    K pairKey{};
    V pairValue{};
};

// {"pairData": [pair, ...]}, read-only. If a key is repeated, its last value counts, and an error is logged.
template <class K, class V, class P = SerializablePair<K, V>>
class SerializableDictionary {
public:
    RECORD(SerializableDictionary, pairData)
    const Dictionary<K, V>& CachedDictionary() const {
        if (cachedDictionary) return *cachedDictionary;
        cachedDictionary.emplace();
        for (const P& pair : pairData) {
            if (cachedDictionary->Contains(pair.PairKey()))
                CustomDebug::LogError("Duplicate keys in serializable dicitonary");
            cachedDictionary->Set(pair.PairKey(), pair.PairValue());
        }
        return *cachedDictionary;
    }
    int Count() const { return int(pairData.size()); }  // includes repeated keys
    std::vector<K> Keys() const {
        std::vector<K> keys;
        for (const auto& [key, _] : CachedDictionary()) keys.push_back(key);
        return keys;
    }
    const V* TryGetValue(const K& key) const { return CachedDictionary().Find(key); }
    // Finds the last pair with this key. If there is none, sets the index to -1 and returns false.
    bool TryGetIndexOfKey(const K& key, int& index) const {
        for (index = Count() - 1; index >= 0; --index)
            if (pairData[std::size_t(index)].PairKey() == key) return true;
        return false;
    }

private:
    std::vector<P> pairData;
    mutable std::optional<Dictionary<K, V>> cachedDictionary;
};

// ------------------------------------------------------------------------------------------- JSON formats

template <class K, class V>
struct StoredAsTwoLists {
    // False when the JSON has no such lists.
    static bool Read(std::vector<K>& keys, std::vector<V>& values, const Json& json, const char* keysName,
                     const char* valuesName, Reader& reader) {
        if (!json.is_object() || !json.contains(keysName) || !json.contains(valuesName)) return false;
        Value<std::vector<K>>::Read(keys, json[keysName], reader);
        Value<std::vector<V>>::Read(values, json[valuesName], reader);
        return true;
    }
    static void Fill(Dictionary<K, V>& table, const std::vector<K>& keys, const std::vector<V>& values) {
        table.Clear();
        for (std::size_t i = 0; i < std::min(keys.size(), values.size()); ++i) table.Set(keys[i], values[i]);
    }
};

template <class K, class V>
struct Value<LoomSerializedDictionary<K, V>> : Value<Dictionary<K, V>> {
    static void Read(Dictionary<K, V>& value, const Json& json, Reader& reader) {
        std::vector<K> keys;
        std::vector<V> values;
        if (StoredAsTwoLists<K, V>::Read(keys, values, json, "keyData", "valueData", reader))
            StoredAsTwoLists<K, V>::Fill(value, keys, values);
        else
            Value<Dictionary<K, V>>::Read(value, json, reader);
    }
    static Json Write(const Dictionary<K, V>& value) {
        Json keys = Json::array(), values = Json::array();
        for (const auto& [key, one] : value) {
            keys.push_back(Value<K>::Write(key));
            values.push_back(Value<V>::Write(one));
        }
        return {{"keyData", keys}, {"valueData", values}};
    }
};

template <class K, class List>
struct Value<LoomSerializedSceneObjectListValueDictionary<K, List>> : Value<Dictionary<K, List>> {
    static void Read(Dictionary<K, List>& value, const Json& json, Reader& reader) {
        if (!json.is_object() || !json.contains("keyDataStorage"))
            return Value<Dictionary<K, List>>::Read(value, json, reader);
        value.Clear();
        for (const Json& record : json["keyDataStorage"]) {
            K key{};
            Ref<SceneObject> object;
            Value<K>::Read(key, record.value("Key", Json()), reader);
            Value<Ref<SceneObject>>::Read(object, record.value("Value", Json()), reader);
            value[key].push_back(object);
        }
    }
    static Json Write(const Dictionary<K, List>& value) {
        Json records = Json::array();
        for (const auto& [key, objects] : value)
            for (const Ref<SceneObject>& object : objects)
                records.push_back(
                    {{"Key", Value<K>::Write(key)}, {"Value", Value<Ref<SceneObject>>::Write(object)}});
        return {{"keyDataStorage", records}};
    }
};

template <class K, class V>
struct Value<Modules::General::SerializableDictionary<K, V>> {
    using Table = Modules::General::SerializableDictionary<K, V>;
    static void Read(Table& value, const Json& json, Reader& reader) {
        if (!StoredAsTwoLists<K, V>::Read(value.keysList, value.valuesList, json, "keysList", "valuesList",
                                          reader)) {
            Dictionary<K, V> plain;
            Value<Dictionary<K, V>>::Read(plain, json, reader);
            value = {};
            for (const auto& [key, one] : plain) {
                value.keysList.push_back(key);
                value.valuesList.push_back(one);
            }
        }
        StoredAsTwoLists<K, V>::Fill(value.dictionary, value.keysList, value.valuesList);
    }
    static Json Write(const Table& value) {
        return {{"keysList", Value<std::vector<K>>::Write(value.keysList)},
                {"valuesList", Value<std::vector<V>>::Write(value.valuesList)}};
    }
    static void Copy(Table& to, const Table& from, const CopyMap& copies) {
        to.keysList = from.keysList;
        Value<std::vector<V>>::Copy(to.valuesList, from.valuesList, copies);
        Value<Dictionary<K, V>>::Copy(to.dictionary, from.dictionary, copies);
    }
};
