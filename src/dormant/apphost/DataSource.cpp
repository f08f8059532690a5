/*
 * Moves models between memory and storage, with a Json tree as the form in between. Load asks the
 * derived class for a model and falls back on a new one. Save turns the loaded model into a tree,
 * tries to read that tree back and only then hands it to SaveDataModel. The file variant goes
 * through a temporary file and keeps a backup, the key variant replaces one text.
 */
#include "dormant/apphost/DataSource.h"

#include <filesystem>

#include "engine/core/Log.h"
#include "engine/host/Files.h"

bool DataModel::Save() {
    return dataSource && dataSource->Save();
}

void DataModel::Close() {
    // This call deletes the model itself, so no member may be used after it.
    if (dataSource) dataSource->Close(true);
}

// ---------------------------------------------------------------------------------------------- data source

DataSource::DataSource(std::string identifier, const DataModelType& type)
    : identifier(identifier.empty() ? type.info->name : std::move(identifier)), type(type) {}

void DataSource::Load() {
    if (dataModel) return;
    std::unique_ptr<DataModel> model = LoadDataModel();
    if (!model) model = type.create();
    // New models get this call too. The model doesn't know its data source yet, so DataModel::Save
    // returns false in here. If the hook throws, nothing counts as loaded and Load can be tried
    // again.
    model->OnAfterLoad();
    model->dataSource = this;
    dataModel = std::move(model);
}

bool DataSource::Save() {
    if (!dataModel) return false;
    // Must come before the tree is written, so that changes made by the hook are saved.
    dataModel->OnBeforeSave();
    const Json tree = type.info->Write(type.start(*dataModel));
    // Check that the new data can be read before they replace the old ones.
    return TryRun("saving " + identifier, [&] { Read(tree); }) && SaveDataModel(tree);
}

void DataSource::Close(bool save) {
    // The result is not used: the model is dropped even if saving failed, and the next Load starts
    // from what is stored.
    if (save) Save();
    dataModel = nullptr;
}

std::unique_ptr<DataModel> DataSource::Read(const Json& tree) const {
    std::unique_ptr<DataModel> model = type.create();
    Reader reader(identifier);
    reader.IgnoreUnknownMembers();
    type.info->Read(type.start(*model), tree, reader);
    // The model is filled first and judged afterwards. A single complaint discards it as a whole,
    // so callers don't get a partly read model.
    if (reader.Complaints()) throw std::runtime_error("the data can't be read as " + type.info->name);
    return model;
}

// ---------------------------------------------------------------------------------------------------- files

std::string GetScopeLocation(StorageScope scope) {
    switch (scope) {
        case StorageScope::Roaming:
        case StorageScope::Local:
        case StorageScope::Cache:
            // The folder is named after the enum value, so renaming a value would move the place
            // where files are looked for.
            return Files::UserFolder() + "/" + ToText(scope);
        default:
            throw std::invalid_argument(
                Format("Unable to determine a root path for storage scope '${0}'", scope));
    }
}

FileSystemDataSource::FileSystemDataSource(std::string identifier, const DataModelType& type,
                                           const Options& options)
    : DataSource(std::move(identifier), type), options(options) {
    // Errors name the missing argument.
    if (Trim(options.path).empty()) throw std::invalid_argument("path");
    if (!options.serializer) throw std::invalid_argument("serializer");
}

std::string FileSystemDataSource::GetAbsolutePath(DataSourceFileKind kind) const {
    std::filesystem::path path = options.path;
    // With the Undefined scope, a relative path stays relative to the working directory.
    if (path.is_relative() && options.scope != StorageScope::Undefined)
        path = GetScopeLocation(options.scope) / path;
    // Without backups, all three kinds are the same file. LoadDataModel and SaveDataModel detect
    // this by comparing the paths.
    if (options.backupMode == DataSourceBackupMode::Disabled || kind == DataSourceFileKind::Actual)
        return path;
    const char* mark = kind == DataSourceFileKind::Backup ? "_bak" : "_tmp";
    // The mark goes before the extension: "saves/a.dat" has the backup "saves/a_bak.dat" and the
    // temporary file "saves/a_tmp.dat". All three share a folder, so SaveDataModel renames them in
    // place instead of moving them elsewhere.
    return path.parent_path() / (path.stem().string() + mark + path.extension().string());
}

bool FileSystemDataSource::IsExists() const {
    // A backup alone is enough, because LoadDataModel can use it. This is what remains if the
    // program ends between the two renames of SaveDataModel.
    return Files::Exists(GetAbsolutePath()) || Files::Exists(GetAbsolutePath(DataSourceFileKind::Backup));
}

std::unique_ptr<DataModel> FileSystemDataSource::ReadFile(const std::string& path) const {
    if (!Files::Exists(path)) return nullptr;
    std::unique_ptr<DataModel> model;
    if (std::optional<std::string> data = Files::Read(path))
        TryRun("Failed to deserialize object from file '" + path + "'",
               [&] { model = Read(options.serializer->Deserialize(*data)); });
    return model;
}

std::unique_ptr<DataModel> FileSystemDataSource::Peek(DataSourceFileKind kind) const {
    std::unique_ptr<DataModel> model = ReadFile(GetAbsolutePath(kind));
    // ReadFile leaves this hook out because Load calls it for the models it gets. Here nobody else
    // would.
    if (model) model->OnAfterLoad();
    return model;
}

std::unique_ptr<DataModel> FileSystemDataSource::LoadDataModel() {
    const std::string actual = GetAbsolutePath(), backup = GetAbsolutePath(DataSourceFileKind::Backup);
    std::unique_ptr<DataModel> model = ReadFile(actual);
    // ReadFile returns null both for a missing file and for an unreadable one, so existence is
    // checked again. SaveDataModel then overwrites a damaged file instead of moving it over the
    // backup, which may be the last good copy.
    isActualDamaged = !model && Files::Exists(actual);
    // If both paths are equal, backups are disabled and a second read would only fail again.
    return model || backup == actual ? std::move(model) : ReadFile(backup);
}

bool FileSystemDataSource::SaveDataModel(const Json& tree) {
    const std::string actual = GetAbsolutePath(), temp = GetAbsolutePath(DataSourceFileKind::Temp);
    std::string data;
    if (!TryRun("Failed to serialize object to file '" + temp + "'",
                [&] { data = options.serializer->Serialize(tree); }))
        return false;
    // The actual file stays untouched until the new data are complete in the temporary one. With
    // backups disabled both are the same path, and this write already finishes the save.
    if (!Files::WriteAtomically(temp, data, true)) return false;
    if (temp == actual) return true;
    // After each step, the file or its backup can be read. A damaged file never becomes the backup.
    if (!isActualDamaged && Files::Exists(actual))
        std::filesystem::rename(actual, GetAbsolutePath(DataSourceFileKind::Backup));
    // Replaces a damaged file that was left in place. If the program ends just before this step,
    // the next load finds no readable actual file and takes the backup.
    std::filesystem::rename(temp, actual);
    isActualDamaged = false;
    return true;
}

void FileSystemDataSource::Delete() {
    // Only the files go. A loaded model stays in memory, and a later Save creates the file again.
    for (auto kind : {DataSourceFileKind::Temp, DataSourceFileKind::Actual, DataSourceFileKind::Backup})
        Files::Delete(GetAbsolutePath(kind));
}

// ---------------------------------------------------------------------------------------------- texts by key

KeyValueDataSource::KeyValueDataSource(std::string identifier, const DataModelType& type, std::string key,
                                       std::shared_ptr<const ISerializer> serializer,
                                       std::shared_ptr<IKeyValueStorage> storage)
    : DataSource(std::move(identifier), type),
      key(std::move(key)),
      serializer(std::move(serializer)),
      storage(std::move(storage)) {
    // Errors name the missing argument.
    if (this->key.empty()) throw std::invalid_argument("key");
    // The parameters of the same names have been moved from, so the checks must look at the
    // members through this.
    if (!this->serializer) throw std::invalid_argument("serializer");
    if (!this->storage) throw std::invalid_argument("storage");
}

bool KeyValueDataSource::IsExists() const {
    return storage->ContainsKey(key);
}

void KeyValueDataSource::Delete() {
    storage->Remove(key);
}

std::unique_ptr<DataModel> KeyValueDataSource::Peek() const {
    std::unique_ptr<DataModel> model = ReadKey();
    if (model) model->OnAfterLoad();
    return model;
}

std::unique_ptr<DataModel> KeyValueDataSource::ReadKey() const {
    // Get can't tell a missing key from an empty text, so this check keeps absent data from
    // reaching the parser.
    if (!IsExists()) return nullptr;
    std::unique_ptr<DataModel> model;
    TryRun("Failed to deserialize object from data by key '" + key + "'",
           [&] { model = Read(serializer->DeserializeText(storage->Get(key))); });
    return model;
}

bool KeyValueDataSource::SaveDataModel(const Json& tree) {
    // The storage is saved only if both serializing and Set succeeded. Unlike with files, the old
    // text is replaced without a backup.
    return TryRun("Failed to serialize object for key '" + key + "'",
                  [&] { storage->Set(key, serializer->SerializeToText(tree)); }) &&
           storage->Save();
}
