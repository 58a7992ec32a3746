#pragma once
#include "toolkit/app/app_host.h"
#include "toolkit/storage/data_source.h"

// Data sources by identifier.
class DataSourceHub {
 public:
  void Add(std::shared_ptr<DataSource> source);  // throws std::logic_error when the identifier is taken
  std::shared_ptr<DataSource> Find(const std::string& identifier) const;  // or null
  bool Remove(const std::string& identifier) { return sources_.erase(identifier) > 0; }
  std::size_t Count() const { return sources_.size(); }

  // Each source has its turn; then all errors are thrown together.
  void SaveAll();
  void CloseAll(bool save);
  void DeleteAll();

 private:
  void ForEach(std::string_view name, const std::function<void(DataSource&)>& work);
  std::map<std::string, std::shared_ptr<DataSource>> sources_;
};

// Makes the usual kinds of source. An application may have its own.
class DataSourceFactory {
 public:
  virtual ~DataSourceFactory() = default;
  virtual std::shared_ptr<DataSource> CreateDefaultDataSource(const DataModelType& model, std::string identifier = {});
  virtual std::shared_ptr<DataSource> CreateDefaultFileSystemDataSource(const DataModelType& model,
                                                                        std::string identifier, Files::Path path,
                                                                        StorageScope scope);
  virtual std::shared_ptr<DataSource> CreateDefaultKeyValueDataSource(const DataModelType& model,
                                                                      std::string identifier, std::string key);
};

class IStorageService {
 public:
  virtual ~IStorageService() = default;
  virtual DataSourceHub& DataSources() = 0;
  virtual DataSourceFactory& Factory() = 0;
  virtual Files::Path GetScopeLocation(StorageScope scope) const = 0;
};

// Where an application's records are. Saves them when it is paused and when it ends, after everybody else has heard
// of it.
class StorageService : public IStorageService, public IAppLifecycleHandler {
 public:
  DataSourceHub& DataSources() override { return sources_; }
  DataSourceFactory& Factory() override { return *factory; }
  Files::Path GetScopeLocation(StorageScope scope) const override;
  void OnAppPause() override { sources_.SaveAll(); }
  void OnAppQuit() override { sources_.SaveAll(); }

  std::unique_ptr<DataSourceFactory> factory = std::make_unique<DataSourceFactory>();

 private:
  DataSourceHub sources_;
};

class StorageServicePlugin : public IAppHostPlugin {
 public:
  AppHostLayer Layer() const override { return AppHostLayer::PostInternal; }
  Task<> Configure(AppHost& host) override;
  Task<> Run(AppHost& host) override;
  StorageService& Service() { return *service_; }  // to be set up before the host runs

 private:
  std::shared_ptr<StorageService> service_ = std::make_shared<StorageService>();
};

// A model that an application has once. The running host's storage keeps it.
template <class T>
class DataModelSingleton : public DataModel {
 public:
  static T& Instance() {
    auto& storage = AppHost::Running().StorageService();
    auto source = storage.DataSources().Find(TypeOf<T>().name);
    if (!source) {
      source = storage.Factory().CreateDefaultDataSource(DataModelOf<T>());
      storage.DataSources().Add(source);
    }
    source->Load();
    return *source->template Model<T>();
  }
  static void Close() {  // saves it; the next Instance reads it again
    auto& sources = AppHost::Running().StorageService().DataSources();
    if (const auto source = sources.Find(TypeOf<T>().name)) source->Close(true);
    sources.Remove(TypeOf<T>().name);
  }
};
