#pragma once
// A data model is an object that is loaded once, changed in memory and saved as a whole. A data source binds
// its class to the place where it is kept. What can't be read is named in the log and comes as a new model.
//
//     struct Progress : DataModel {
//         RECORD(Progress, level)
//         int level = 1;
//     };

#include <memory>

#include "asleep/apphost/KeyValueStorage.h"
#include "asleep/apphost/Serializers.h"
#include "engine/core/Class.h"

class DataSource;

class DataModel {
public:
    virtual ~DataModel() = default;
    virtual void OnAfterLoad() {}
    virtual void OnBeforeSave() {}

    ::DataSource* DataSource() const { return dataSource; }
    bool Save();   // false when no data source has it
    void Close();  // and saves it

private:
    friend class ::DataSource;
    ::DataSource* dataSource = nullptr;
};

// The class of a model.
struct DataModelType {
    const ClassInfo* info;
    std::unique_ptr<DataModel> (*create)();
    void* (*start)(DataModel& model);  // where its fields are counted from

    template <class T>
    static DataModelType Of() {
        return {&ClassOf<T>(), []() -> std::unique_ptr<DataModel> { return std::make_unique<T>(); },
                [](DataModel& model) -> void* { return &static_cast<T&>(model); }};
    }
};

class DataSource {
public:
    DataSource(std::string identifier, const DataModelType& type);  // "": the name of the class
    virtual ~DataSource() = default;

    const std::string& Identifier() const { return identifier; }
    const DataModelType& ModelType() const { return type; }
    template <class T>
    T* Model() const {  // null until it is loaded
        return dynamic_cast<T*>(dataModel.get());
    }
    bool IsLoaded() const { return dataModel != nullptr; }
    virtual bool IsExists() const = 0;
    void Load();  // once; a new model when nothing is kept
    bool Save();
    virtual void Delete() = 0;
    void Close(bool save);

protected:
    // None when nothing is kept, or nothing that can be read.
    virtual std::unique_ptr<DataModel> LoadDataModel() = 0;
    virtual bool SaveDataModel(const Json& tree) = 0;
    std::unique_ptr<DataModel> Read(const Json& tree) const;  // raises an error when it doesn't fit

private:
    std::string identifier;
    DataModelType type;
    std::unique_ptr<DataModel> dataModel;
};

ENUM(StorageScope, Undefined = 0, Roaming = 1, Local = 2, Cache = 3)
ENUM(DataSourceFileKind, Actual = 0, Backup = 1, Temp = 2)
ENUM(DataSourceBackupMode, Disabled = 0, KeepPreviousCopy = 1)

std::string GetScopeLocation(StorageScope scope);  // the folder; an error for Undefined

// One file, with the previous version beside it. A kill at any moment leaves one that can be read.
class FileSystemDataSource : public DataSource {
public:
    struct Options {
        std::string path;  // absolute, or in the folder of the scope
        StorageScope scope = StorageScope::Roaming;
        DataSourceBackupMode backupMode = DataSourceBackupMode::KeepPreviousCopy;
        std::shared_ptr<const ISerializer> serializer = std::make_shared<JsonicBsonSerializer>();
    };
    FileSystemDataSource(std::string identifier, const DataModelType& type, const Options& options);

    std::string GetAbsolutePath(DataSourceFileKind kind = DataSourceFileKind::Actual) const;
    // What lies in one of the files, without keeping it.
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

// One text, usually of the player's data.
class KeyValueDataSource : public DataSource {
public:
    KeyValueDataSource(
        std::string identifier, const DataModelType& type, std::string key,
        std::shared_ptr<const ISerializer> serializer = std::make_shared<JsonicJsonSerializer>(),
        std::shared_ptr<IKeyValueStorage> storage = std::make_shared<PlayerPrefsStorage>());
    std::unique_ptr<DataModel> Peek() const;  // what lies there, without keeping it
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
