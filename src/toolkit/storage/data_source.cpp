/*
 * Moves a model between memory and its place in storage. The base class makes the model, calls its
 * hooks and turns it into bytes or back, while the derived classes only fetch and store those
 * bytes. Loading hands them a reader that throws on damaged bytes, which lets each decide what
 * becomes of the damaged record and whether to try another. A file source also remembers what it
 * last read or wrote, and the next save makes the backup from that.
 */
#include "toolkit/storage/data_source.h"

#include "core/util/base64.h"
#include "engine/log.h"
#include "toolkit/app/app_host.h"
#include "toolkit/storage/storage_service.h"

// Only DataSource::Load sets source_, so a model that came from Peek can't overwrite the record.
bool DataModel::Save() { return source_ && source_->Save(); }

// ---- a model, wherever it is stored ----
namespace {
std::string Write(DataFormat format, const void* model, const Type& type) {
  if (format == DataFormat::Json) return JsonText(model, type);
  const auto bytes = nlohmann::ordered_json::to_bson(WriteJson(model, type));
  // The string holds raw BSON here, which may contain zero bytes, so its length counts and not a
  // terminator.
  return {bytes.begin(), bytes.end()};
}
// A bad member keeps its default.
void ReadInto(void* model, const Type& type, DataFormat format, const std::string& bytes) {
  const auto json = format == DataFormat::Json ? ParseJson(bytes) : nlohmann::json::from_bson(bytes);
  // Throwing marks the whole record as damaged, whereas problems with single members are only
  // logged below and the read still succeeds.
  if (!json.is_object()) throw std::runtime_error("the record is no object");
  JsonSource source{.file = type.name, .strict = false};
  ReadJson(json, model, type, source);
  for (const auto& problem : source.problems) LogWarning("{}", problem);
}
}  // namespace

DataSource::DataSource(const DataModelType& model, std::string identifier, DataFormat format)
    : type_(model), identifier_(identifier.empty() ? model.type.name : std::move(identifier)), format_(format) {}

std::unique_ptr<DataModel> DataSource::Read() {
  std::unique_ptr<DataModel> model;
  const bool isRead = LoadDataModel([&](const std::string& bytes) {
    // This may run twice, for the file and then for its backup. A fresh model each time keeps
    // members of a half-read record out of the next try.
    model = type_.make();
    ReadInto(type_.object(*model), type_.type, format_, bytes);
  });
  if (!isRead) return nullptr;
  // Called outside the reader, so an exception from the hook isn't taken for a damaged record.
  model->OnAfterLoad();
  return model;
}
void DataSource::Load() {
  if (model_) return;
  auto model = Read();
  if (!model) {
    model = type_.make();
    model->OnAfterLoad();
  }
  // Both are set after OnAfterLoad: if the hook throws, the source stays unloaded, and a Save
  // called from within the hook returns false.
  model->source_ = this;
  model_ = std::move(model);
}
bool DataSource::Save() {
  if (!model_) return false;
  // The hook comes before Write, so what it changes in the model is saved too.
  model_->OnBeforeSave();
  return SaveDataModel(Write(format_, type_.object(*model_), type_.type));
}
void DataSource::Close(bool save) {
  if (save) Save();
  // Pointers obtained from Model are invalid from here on.
  model_.reset();
}
void DataSource::ThrowOtherType(const Type& wanted) const {
  throw std::invalid_argument(fmt::format("Unable to reinterpret a data source of type {} as data source of type {}",
                                          type_.type.name, wanted.name));
}

// ---- in a file ----
FileSystemDataSource::FileSystemDataSource(const DataModelType& model, std::string identifier, Place place)
    : DataSource(model, std::move(identifier), place.format), place_(std::move(place)) {
  if (place_.path.empty()) throw std::invalid_argument("path");
  if (place_.path.is_absolute()) place_.scope = StorageScope::Undefined;
}

Files::Path FileSystemDataSource::GetAbsolutePath(DataSourceFileKind kind) const {
  // The folder is looked up on first use and not in the constructor, since it needs a running
  // host. For an absolute path folder_ stays empty, and joining leaves the path as it is.
  if (folder_.empty() && place_.scope != StorageScope::Undefined) {
    folder_ = AppHost::Running().StorageService().GetScopeLocation(place_.scope);
  }
  auto actual = folder_ / place_.path;
  if (kind == DataSourceFileKind::Actual || place_.backup == DataSourceBackupMode::Disabled) return actual;
  // "News.dat" gets the backup "News_bak.dat". With backups disabled both kinds give the same
  // path, so callers may ask for either without checking the mode.
  return actual.parent_path() / (actual.stem().string() + "_bak" + actual.extension().string());
}
bool FileSystemDataSource::IsExists() const {
  return std::filesystem::exists(GetAbsolutePath(DataSourceFileKind::Actual)) ||
         std::filesystem::exists(GetAbsolutePath(DataSourceFileKind::Backup));
}
void FileSystemDataSource::Delete() {
  std::filesystem::remove(GetAbsolutePath(DataSourceFileKind::Actual));
  std::filesystem::remove(GetAbsolutePath(DataSourceFileKind::Backup));
  // With the old bytes forgotten, the next save doesn't bring the deleted record back as a backup.
  stored_.reset();
  isUnreadable_ = false;
}

bool FileSystemDataSource::LoadDataModel(const Reader& read) {
  isUnreadable_ = false;
  // Only the bytes of the actual file are remembered. When the model comes from the backup,
  // stored_ stays empty, and so the next save leaves that good backup alone.
  stored_ = ReadFile(GetAbsolutePath(DataSourceFileKind::Actual), read);
  return stored_ || (place_.backup != DataSourceBackupMode::Disabled &&
                     ReadFile(GetAbsolutePath(DataSourceFileKind::Backup), read));
}
std::optional<std::string> FileSystemDataSource::ReadFile(const Files::Path& file, const Reader& read) {
  std::string bytes;
  try {
    if (!std::filesystem::exists(file)) return std::nullopt;
    bytes = Files::Read(file);
  } catch (const std::exception& e) {
    LogError("Failed to load file '{}'. See below for details.\n{}", file.string(), e.what());
    // The contents may be fine and only out of reach for now, so the file stays where it is and
    // SaveDataModel refuses to replace it.
    isUnreadable_ = true;
    return std::nullopt;
  }
  try {
    read(bytes);
    return bytes;
  } catch (const std::exception& e) {
    LogError("Failed to deserialize object from file '{}'. See below for details.\n{}", file.string(), e.what());
  }
  // Getting the same path back means that the damaged file is still in its place, where a save
  // would overwrite it.
  if (Files::SetAside(file) == file) isUnreadable_ = true;
  return std::nullopt;
}
bool FileSystemDataSource::SaveDataModel(const std::string& bytes) {
  const auto file = GetAbsolutePath(DataSourceFileKind::Actual);
  try {
    if (isUnreadable_) throw std::runtime_error("the record there can't be read, and would be lost");
    // After loading A, saving B leaves A in the backup and B in the file; saving C then leaves B
    // and C. The backup is written first, so if the second write fails the old record is still in
    // both.
    if (stored_ && place_.backup == DataSourceBackupMode::KeepPreviousCopy)
      Files::WriteAtomically(GetAbsolutePath(DataSourceFileKind::Backup), *stored_);
    Files::WriteAtomically(file, bytes);
    stored_ = bytes;
    return true;
  } catch (const std::exception& e) {
    LogError("Failed to save file '{}'. See below for details.\n{}", file.string(), e.what());
    return false;
  }
}

// ---- in a store of texts ----
KeyValueDataSource::KeyValueDataSource(const DataModelType& model, std::string identifier, std::string key,
                                       std::shared_ptr<IKeyValueStorage> storage, DataFormat format)
    : DataSource(model, std::move(identifier), format), key_(std::move(key)), storage_(std::move(storage)) {
  if (key_.empty()) throw std::invalid_argument("key");
  if (!storage_) throw std::invalid_argument("storage");
}
bool KeyValueDataSource::LoadDataModel(const Reader& read) {
  const auto text = storage_->Find(key_);
  if (!text) return false;
  try {
    read(Format() == DataFormat::Bson ? FromBase64(*text) : *text);
    return true;
  } catch (const std::exception& e) {
    LogError("Failed to deserialize object from data by key '{}'. See below for details.\n{}", key_, e.what());
    // The next save overwrites the entry, so the damaged text is copied first: that of "news" goes
    // to "news.damaged".
    storage_->Set(key_ + ".damaged", *text);
    return false;
  }
}
bool KeyValueDataSource::SaveDataModel(const std::string& bytes) {
  // The store takes texts, and BSON is binary, hence Base64; LoadDataModel reverses it.
  storage_->Set(key_, Format() == DataFormat::Bson ? ToBase64(bytes) : bytes);
  storage_->Save();
  return true;
}
