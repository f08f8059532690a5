/*
 * Puts one interface before the place where texts are kept, so that the same caller can work with
 * the player's preferences or with a map in memory. An implementation supplies the lookup as an
 * optional, and the interface derives ContainsKey and Get from it, so the three agree. Changes are
 * made by Set and Remove; Save is a separate step that callers must not forget if the changes
 * should last.
 */
#pragma once
// Stores texts by key. KeyValueDataSource keeps its models there.

#include <map>
#include <optional>
#include <string>

#include "engine/host/Preferences.h"

class IKeyValueStorage {
public:
    virtual ~IKeyValueStorage() = default;
    virtual std::optional<std::string> TryGetValue(const std::string& key) const = 0;
    virtual void Set(const std::string& key, const std::string& value) = 0;
    virtual bool Remove(const std::string& key) = 0;  // false if there was no such key
    virtual bool Save() = 0;

    bool ContainsKey(const std::string& key) const { return TryGetValue(key).has_value(); }
    // A missing key looks like an empty text here. Use TryGetValue where the difference matters.
    std::string Get(const std::string& key) const { return TryGetValue(key).value_or(""); }
};

// Stores the texts in the player's data.
class PlayerPrefsStorage : public IKeyValueStorage {
public:
    std::optional<std::string> TryGetValue(const std::string& key) const override {
        return Preferences::Has(key) ? std::optional(Preferences::GetText(key)) : std::nullopt;
    }
    void Set(const std::string& key, const std::string& value) override { Preferences::SetText(key, value); }
    bool Remove(const std::string& key) override {
        // Must be asked before the deletion, since afterwards the key is gone.
        const bool wasThere = Preferences::Has(key);
        Preferences::Delete(key);
        return wasThere;
    }
    bool Save() override { return Preferences::Save(); }
};

// Keeps the texts in memory only.
class InMemoryKeyValueStorage : public IKeyValueStorage {
public:
    std::optional<std::string> TryGetValue(const std::string& key) const override {
        auto found = values.find(key);
        return found == values.end() ? std::nullopt : std::optional(found->second);
    }
    void Set(const std::string& key, const std::string& value) override { values[key] = value; }
    bool Remove(const std::string& key) override { return values.erase(key) > 0; }
    // There is nothing to write, so callers that pass this result on report success.
    bool Save() override { return true; }

private:
    std::map<std::string, std::string> values;
};
