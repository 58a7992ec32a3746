#pragma once
#include "engine/platform/files.h"
#include "engine/reflect/json.h"
#include "toolkit/storage/key_value_storage.h"

class DataSource;

// An object that is stored as a whole, with the fields of its REFLECT line. Its class's name is the name of
// its file: renaming the class loses what players have.
//
//   struct News : DataModelSingleton<News> {
//     std::string tag;
//     REFLECT(News, tag)
//   };
class DataModel {
 public:
  virtual ~DataModel() = default;
  virtual void OnAfterLoad() {}  // read or made anew
  virtual void OnBeforeSave() {}
  bool Save();  // false when nobody stores it, or it can't be written

 private:
  friend class DataSource;
  DataSource* source_ = nullptr;
};

// What a data source has to know of its model's class.
struct DataModelType {
  const Type& type;
  std::unique_ptr<DataModel> (*make)();
  void* (*object)(DataModel&);
};
template <class T>
const DataModelType& DataModelOf() {
  static const DataModelType model{TypeOf<T>(), []() -> std::unique_ptr<DataModel> { return std::make_unique<T>(); },
                                   [](DataModel& one) -> void* { return static_cast<T*>(&one); }};
  return model;
}

ENUM(DataFormat, Json, Bson)

// Binds one model to one place in storage.
class DataSource {
 public:
  DataSource(const DataModelType& model, std::string identifier, DataFormat format);
  virtual ~DataSource() = default;
  DataSource(const DataSource&) = delete;
  DataSource& operator=(const DataSource&) = delete;

  const std::string& Identifier() const { return identifier_; }  // the class's name, unless another was given
  bool IsLoaded() const { return model_ != nullptr; }
  void Load();  // a new model where nothing usable is stored; nothing when it is loaded
  bool Save();  // false when it is not loaded or can't be written
  void Close(bool save);
  template <class T>
  T* Model() {  // null while it is not loaded
    if (&type_ != &DataModelOf<T>()) ThrowOtherType(TypeOf<T>());
    return static_cast<T*>(model_.get());
  }
  template <class T>
  std::unique_ptr<T> Peek() {  // what is stored now, for a look; null when there is nothing usable
    if (&type_ != &DataModelOf<T>()) ThrowOtherType(TypeOf<T>());
    return std::unique_ptr<T>(static_cast<T*>(Read().release()));
  }

  virtual bool IsExists() const = 0;  // anything is stored
  virtual void Delete() = 0;          // what is stored; a loaded model stays

 protected:
  using Reader = std::function<void(const std::string& bytes)>;  // throws when they are damaged
  virtual bool LoadDataModel(const Reader& read) = 0;
  virtual bool SaveDataModel(const std::string& bytes) = 0;
  DataFormat Format() const { return format_; }

 private:
  std::unique_ptr<DataModel> Read();
  [[noreturn]] void ThrowOtherType(const Type& wanted) const;

  const DataModelType& type_;
  std::string identifier_;
  DataFormat format_;
  std::unique_ptr<DataModel> model_;
};

ENUM(StorageScope, Undefined = 0, Roaming = 1, Local = 2, Cache = 3)
ENUM(DataSourceBackupMode, Disabled = 0, KeepPreviousCopy = 1)
ENUM(DataSourceFileKind, Actual = 0, Backup = 1)

// One file, and the copy before it. Each is written whole or not at all.
class FileSystemDataSource : public DataSource {
 public:
  struct Place {
    Files::Path path;  // an absolute one needs no scope
    StorageScope scope = StorageScope::Undefined;
    DataSourceBackupMode backup = DataSourceBackupMode::KeepPreviousCopy;
    DataFormat format = DataFormat::Bson;
  };
  FileSystemDataSource(const DataModelType& model, std::string identifier, Place place);

  Files::Path GetAbsolutePath(DataSourceFileKind kind) const;
  bool IsExists() const override;
  void Delete() override;

 protected:
  bool LoadDataModel(const Reader& read) override;
  bool SaveDataModel(const std::string& bytes) override;

 private:
  std::optional<std::string> ReadFile(const Files::Path& file, const Reader& read);

  Place place_;
  mutable Files::Path folder_;         // of the scope, once it was asked for
  std::optional<std::string> stored_;  // in the file now, known to be readable
  bool isUnreadable_ = false;          // there is a record that can't be opened: it must not be lost
};

// One entry of a store of texts.
class KeyValueDataSource : public DataSource {
 public:
  KeyValueDataSource(const DataModelType& model, std::string identifier, std::string key,
                     std::shared_ptr<IKeyValueStorage> storage, DataFormat format = DataFormat::Json);
  bool IsExists() const override { return storage_->Find(key_).has_value(); }
  void Delete() override { storage_->Remove(key_); }

 protected:
  bool LoadDataModel(const Reader& read) override;
  bool SaveDataModel(const std::string& bytes) override;

 private:
  std::string key_;
  std::shared_ptr<IKeyValueStorage> storage_;
};
