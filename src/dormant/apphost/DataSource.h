#pragma once
// A data model is an object that is loaded once, changed in memory and saved as a whole. A data source says
// where the model is stored. If it can't be read, the error is logged and a new model is used.
//
//     struct Progress : DataModel {
//         RECORD(Progress, level)
//         int level = 1;
//     };

#include <memory>

#include "dormant/apphost/KeyValueStorage.h"
#include "dormant/apphost/Serializers.h"
#include "engine/core/Class.h"

class DataSource;

class DataModel {
public:
    virtual ~DataModel() = default;
    virtual void OnAfterLoad() {}
    virtual void OnBeforeSave() {}

    ::DataSource* DataSource() const { return dataSource; }
    bool Save();   // false if saving failed or there is no data source
    void Close();  // saves and destroys the model

private:
    friend class ::DataSource;
    ::DataSource* dataSource = nullptr;
};

struct DataModelType {
    const ClassInfo* info;
    std::unique_ptr<DataModel> (*create)();
    void* (*start)(DataModel& model);  // returns the address to which the offsets of the fields are added

    template <class T>
    static DataModelType Of() {
        return {&ClassOf<T>(), []() -> std::unique_ptr<DataModel> { return std::make_unique<T>(); },
                [](DataModel& model) -> void* { return &static_cast<T&>(model); }};
    }
};

class DataSource {
public:
    DataSource(std::string identifier, const DataModelType& type);  // identifier "": uses the class's name
    virtual ~DataSource() = default;

    const std::string& Identifier() const { return identifier; }
    const DataModelType& ModelType() const { return type; }
    template <class T>
    T* Model() const {  // null until it is loaded
        return dynamic_cast<T*>(dataModel.get());
    }
    bool IsLoaded() const { return dataModel != nullptr; }
    virtual bool IsExists() const = 0;
    void Load();  // does nothing if already loaded; creates a new model if none is stored
    bool Save();
    virtual void Delete() = 0;
    void Close(bool save);

protected:
    // Returns null if nothing is stored or the stored model can't be read.
    virtual std::unique_ptr<DataModel> LoadDataModel() = 0;
    virtual bool SaveDataModel(const Json& tree) = 0;
    std::unique_ptr<DataModel> Read(const Json& tree) const;  // throws if the JSON doesn't fit the class

private:
    std::string identifier;
    DataModelType type;
    std::unique_ptr<DataModel> dataModel;
};

ENUM(StorageScope, Undefined = 0, Roaming = 1, Local = 2, Cache = 3)
ENUM(DataSourceFileKind, Actual = 0, Backup = 1, Temp = 2)
ENUM(DataSourceBackupMode, Disabled = 0, KeepPreviousCopy = 1)

std::string GetScopeLocation(StorageScope scope);  // the folder; throws for Undefined

// Stores a model in one file, by default with the previous version as a backup: after a crash at any moment,
// one of them can be read.
class FileSystemDataSource : public DataSource {
public:
    struct Options {
        std::string path;  // absolute, or relative to the scope's folder
        StorageScope scope = StorageScope::Roaming;
        DataSourceBackupMode backupMode = DataSourceBackupMode::KeepPreviousCopy;
        std::shared_ptr<const ISerializer> serializer = std::make_shared<JsonicBsonSerializer>();
    };
    FileSystemDataSource(std::string identifier, const DataModelType& type, const Options& options);

    std::string GetAbsolutePath(DataSourceFileKind kind = DataSourceFileKind::Actual) const;
    // Reads a model from one of the files, without changing the loaded one.
    std::unique_ptr<DataModel> Peek(DataSourceFileKind kind) const;
    bool IsExists() const override;
    void Delete() override;

protected:
    std::unique_ptr<DataModel> LoadDataModel() override;
    bool SaveDataModel(const Json& tree) override;

private:
    std::unique_ptr<DataModel> ReadFile(const std::string& path) const;
    Options options;
    bool isActualDamaged = false;
};

// Stores a model as a text by key, by default in the player's data.
class KeyValueDataSource : public DataSource {
public:
    KeyValueDataSource(
        std::string identifier, const DataModelType& type, std::string key,
        std::shared_ptr<const ISerializer> serializer = std::make_shared<JsonicJsonSerializer>(),
        std::shared_ptr<IKeyValueStorage> storage = std::make_shared<PlayerPrefsStorage>());
    std::unique_ptr<DataModel> Peek() const;  // reads the stored model, without changing the loaded one
    bool IsExists() const override;
    void Delete() override;

protected:
    std::unique_ptr<DataModel> LoadDataModel() override { return ReadKey(); }
    bool SaveDataModel(const Json& tree) override;

private:
    std::unique_ptr<DataModel> ReadKey() const;
    std::string key;
    std::shared_ptr<const ISerializer> serializer;
    std::shared_ptr<IKeyValueStorage> storage;
};
