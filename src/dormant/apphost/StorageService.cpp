/*
 * Keeps data sources under their identifiers and runs saving, closing and deleting over the whole
 * set. The plugin owns the hub from its construction, so an application can fill it through the
 * builder before the host runs. ConfigureAsync hands the same hub to the storage service, and
 * RunAsync adds that service to the lifecycle dispatcher, whose pause call leads to SaveAll.
 */
#include "dormant/apphost/StorageService.h"

#include "dormant/apphost/AggregateError.h"

void DataSourceHub::Add(const Source& dataSource) {
    if (dataSources.Contains(dataSource->Identifier()))
        throw std::invalid_argument("there is a data source called " + dataSource->Identifier() + " already");
    dataSources.Set(dataSource->Identifier(), dataSource);
}

// Null passes through, so a caller can tell a missing data source from one of the wrong class. The
// class infos are compared by address: a source whose model derives from the wanted class is
// refused, too.
DataSourceHub::Source DataSourceHub::Checked(const Source& source, const ClassInfo& wanted) {
    if (source && source->ModelType().info != &wanted)
        throw std::logic_error(
            Format("Unable to reinterpret a data source of type {0} as data source of type {1}",
                   source->ModelType().info->fullName, wanted.fullName));
    return source;
}

void DataSourceHub::ForAll(const char* method, const std::function<void(DataSource&)>& action) {
    std::vector<std::exception_ptr> errors;
    const Dictionary<std::string, Source> all = dataSources;  // a copy, as saving can add data sources
    // If the second of three data sources throws, the third still gets its turn, and the
    // AggregateError then holds one entry. The copied pointers also keep a source alive if the
    // action removes it from the hub.
    for (const auto& [identifier, source] : all) {
        try {
            action(*source);
        } catch (...) {
            errors.push_back(std::current_exception());
        }
    }
    if (!errors.empty())
        throw AggregateError(Format("One or more exceptions occurred in method '{0}'.", method), errors);
}

void DataSourceHub::SaveAll() {
    ForAll("SaveAll", [](DataSource& source) { source.Save(); });
}

// Closed data sources stay in the hub and their names stay taken;
// DataModelSingleton::CloseInstance is what also removes one.
void DataSourceHub::CloseAll(bool save) {
    ForAll("CloseAll", [save](DataSource& source) { source.Close(save); });
}

void DataSourceHub::DeleteAll() {
    ForAll("DeleteAll", [](DataSource& source) { source.Delete(); });
}

Task<> StorageServicePlugin::ConfigureAsync(IAppHost& host) {
    CreateService<IStorageService>(host.ServiceContainer())
        .SetImplementationInstance(std::make_shared<IStorageService>(DataSources))
        .BindTo<IStorageService>(ServiceBindingOptions::Exclusive)
        .AsSingleton();
    return Task<>::Completed();
}

Task<> StorageServicePlugin::RunAsync(IAppHost& host) {
    // Save after the handlers of lower layers have been paused, as these may still change a model.
    host.AppLifecycleDispatcher().Add(host.StorageService(), AppHostLayer::PostInternal, -1000);
    return Task<>::Completed();
}

CommonAppHostBuilder& AddStorageService(CommonAppHostBuilder& builder) {
    return builder.AddPlugin(std::make_shared<StorageServicePlugin>());
}

CommonAppHostBuilder& ConfigureStorageService(CommonAppHostBuilder& builder,
                                              const std::function<void(DataSourceHub&)>& action) {
    const auto plugin = builder.GetPlugin<StorageServicePlugin>();
    if (!plugin) throw std::logic_error("The builder has no storage service to configure.");
    // Runs at once on the plugin's own hub, so AddStorageService must have been called on this
    // builder before.
    action(*plugin->DataSources);
    return builder;
}

// The reference points into the host's storage service, so fetch it anew instead of keeping it
// beyond the life of the host.
DataSourceHub& RunningDataSources() {
    const std::shared_ptr<IAppHost> host = AppHost::Instance();
    if (!host) throw std::logic_error("No application host is running.");
    return host->StorageService()->DataSources();
}
