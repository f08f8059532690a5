#pragma once
// The application host's plugin for data models: holds all data sources by name, and saves them whenever the
// application pauses.

#include "dormant/apphost/AppHost.h"
#include "dormant/apphost/DataSource.h"
#include "engine/core/Dictionary.h"

class DataSourceHub {
public:
    using Source = std::shared_ptr<DataSource>;

    int Count() const { return int(dataSources.Size()); }
    auto begin() const { return dataSources.begin(); }  // names and data sources, in the order added
    auto end() const { return dataSources.end(); }
    void Add(const Source& dataSource);  // throws if the name is taken
    bool Remove(const std::string& identifier) { return dataSources.Remove(identifier); }
    Source GetDataSource(const std::string& identifier) const { return dataSources.Get(identifier); }
    // Throws if the data source has another class of model.
    template <class T>
    Source GetDataSource(const std::string& identifier = ClassOf<T>().name) const {
        return Checked(GetDataSource(identifier), ClassOf<T>());
    }

    // If one data source fails, these continue with the others. At the end they throw one AggregateError with
    // all errors.
    void SaveAll();
    void CloseAll(bool save);
    void DeleteAll();

private:
    static Source Checked(const Source& source, const ClassInfo& wanted);
    void ForAll(const char* method, const std::function<void(DataSource&)>& action);
    Dictionary<std::string, Source> dataSources;
};

// Without an identifier, data sources get the name of their class.
namespace DataSourceFactory {
template <class T>
DataSourceHub::Source CreateDefaultFileSystemDataSource(const std::string& path,
                                                        StorageScope scope = StorageScope::Roaming,
                                                        std::string identifier = "") {
    return std::make_shared<FileSystemDataSource>(identifier, DataModelType::Of<T>(),
                                                  FileSystemDataSource::Options{path, scope});
}
template <class T>
DataSourceHub::Source CreateDefaultDataSource(std::string identifier = ClassOf<T>().name) {
    return CreateDefaultFileSystemDataSource<T>(identifier + ".dat", StorageScope::Roaming, identifier);
}
template <class T>
DataSourceHub::Source CreateDefaultKeyValueDataSource(const std::string& key, std::string identifier = "") {
    return std::make_shared<KeyValueDataSource>(identifier, DataModelType::Of<T>(), key);
}
}  // namespace DataSourceFactory

class IStorageService : public Referable, public IAppLifecycleHandler {
public:
    explicit IStorageService(std::shared_ptr<DataSourceHub> dataSources)
        : dataSources(std::move(dataSources)) {}
    DataSourceHub& DataSources() const { return *dataSources; }
    void OnAppPause() override { dataSources->SaveAll(); }

private:
    std::shared_ptr<DataSourceHub> dataSources;
};

class StorageServicePlugin : public IAppHostPlugin {
public:
    const std::shared_ptr<DataSourceHub> DataSources = std::make_shared<DataSourceHub>();
    AppHostLayer Layer() const override { return AppHostLayer::PostInternal; }
    Task<> ConfigureAsync(IAppHost& host) override;
    Task<> RunAsync(IAppHost& host) override;
};
CommonAppHostBuilder& AddStorageService(CommonAppHostBuilder& builder);
// Lets an application add data sources with other settings than the default ones, before it runs. Throws if
// the builder has no storage service.
CommonAppHostBuilder& ConfigureStorageService(CommonAppHostBuilder& builder,
                                              const std::function<void(DataSourceHub&)>& action);

DataSourceHub& RunningDataSources();  // throws if no application is running

// A data model that exists once in the running application. Its data source is created on first use.
template <class T>
class DataModelSingleton : public DataModel {
public:
    static T& Instance() {
        DataSourceHub& hub = RunningDataSources();
        DataSourceHub::Source source = hub.GetDataSource<T>();
        if (!source) hub.Add(source = DataSourceFactory::CreateDefaultDataSource<T>());
        source->Load();
        return *source->template Model<T>();
    }
    static void CloseInstance() {
        DataSourceHub& hub = RunningDataSources();
        if (DataSourceHub::Source source = hub.GetDataSource<T>()) {
            source->Close(true);
            hub.Remove(source->Identifier());
        }
    }
};
