/*
 * Keeps the application's data sources, builds the usual kinds and ties them to the host. The
 * plugin registers the service in Configure and adds it to the lifecycle in Run; from then on a
 * pause or quit leads to SaveAll, which goes through the hub to each source.
 */
#include "toolkit/storage/storage_service.h"

void DataSourceHub::Add(std::shared_ptr<DataSource> source) {
  // A copy, since the source is moved away before the message below may need its name.
  const auto identifier = source->Identifier();
  if (!sources_.emplace(identifier, std::move(source)).second)
    throw std::logic_error(fmt::format("there is a data source \"{}\" already", identifier));
}
std::shared_ptr<DataSource> DataSourceHub::Find(const std::string& identifier) const {
  const auto found = sources_.find(identifier);
  return found == sources_.end() ? nullptr : found->second;
}
void DataSourceHub::ForEach(std::string_view name, const std::function<void(DataSource&)>& work) {
  ErrorList errors;
  // Works on a copy of the map, in order of identifier: a model's hook may add or remove sources
  // meanwhile, and the copied pointers keep each source alive until its turn is over.
  for (const auto& [identifier, source] : std::map(sources_)) errors.Try([&] { work(*source); });
  errors.ThrowIfAny(fmt::format("One or more exceptions occurred in method '{}'.", name));
}
void DataSourceHub::SaveAll() {
  // Sources that aren't loaded just return false, which is ignored here; only exceptions are
  // gathered.
  ForEach("SaveAll", [](DataSource& source) { source.Save(); });
}
void DataSourceHub::CloseAll(bool save) {
  ForEach("CloseAll", [=](DataSource& source) { source.Close(save); });
}
void DataSourceHub::DeleteAll() {
  // Loaded models stay, so a later SaveAll would write them again unless CloseAll(false) drops
  // them first.
  ForEach("DeleteAll", [](DataSource& source) { source.Delete(); });
}

std::shared_ptr<DataSource> DataSourceFactory::CreateDefaultDataSource(const DataModelType& model,
                                                                       std::string identifier) {
  // Filled in before the file name is built from it: a model named News goes to "News.dat".
  if (identifier.empty()) identifier = model.type.name;
  return CreateDefaultFileSystemDataSource(model, identifier, identifier + ".dat", StorageScope::Roaming);
}
std::shared_ptr<DataSource> DataSourceFactory::CreateDefaultFileSystemDataSource(const DataModelType& model,
                                                                                 std::string identifier,
                                                                                 Files::Path path, StorageScope scope) {
  // Backup and format keep the defaults of Place: the previous copy is kept, and the data is BSON.
  return std::make_shared<FileSystemDataSource>(model, std::move(identifier),
                                                FileSystemDataSource::Place{.path = std::move(path), .scope = scope});
}
std::shared_ptr<DataSource> DataSourceFactory::CreateDefaultKeyValueDataSource(const DataModelType& model,
                                                                               std::string identifier,
                                                                               std::string key) {
  return std::make_shared<KeyValueDataSource>(model, std::move(identifier), std::move(key),
                                              std::make_shared<PrefsStorage>());
}

Files::Path StorageService::GetScopeLocation(StorageScope scope) const {
  if (scope == StorageScope::Cache) return Files::CacheFolder();
  if (scope == StorageScope::Undefined)
    throw std::invalid_argument(fmt::format("Unable to determine a root path for storage scope '{}'", NameOf(scope)));
  // The enumerator's name is the folder's name, so renaming one would make the service look for
  // existing records elsewhere.
  return Files::DataFolder() / NameOf(scope);
}

Task<> StorageServicePlugin::Configure(AppHost& host) {
  if (host.Services().GetService<IStorageService>() == service_) co_return;  // the host starts again
  host.Services().AddService(
      ServiceOf<StorageService>().Instance(service_).BindTo<IStorageService>(ServiceBindingOptions::Exclusive));
  co_return;
}
Task<> StorageServicePlugin::Run(AppHost& host) {
  constexpr int kFirst = -1000;  // to come up, and so the last of all to hear of a pause
  host.Lifecycle().Add(*service_, AppHostLayer::PostInternal, kFirst);
  co_return;
}
