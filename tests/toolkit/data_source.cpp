/*
 * Runs data sources through loading, saving, closing and deleting, and checks what survives when
 * the stored bytes are damaged or can't be written. A small record type that changes itself on
 * saving makes each save visible in the data. The file tests build a new source on the same path
 * for each simulated start of the program, so what one start finds can only come from disk. The
 * others keep their texts in an in-memory storage, which the test can read and spoil directly. A
 * model has to be loaded before it can be changed or saved.
 */
#include "toolkit/storage/data_source.h"

#include "engine/platform/preferences.h"
#include "toolkit/storage/storage_service.h"

namespace {
struct Diary : DataModel {
  int pages = 1;
  std::string text;
  REFLECT(Diary, pages, text)
  void OnAfterLoad() override { ++loads; }
  // A saved record shows one page more than it had in memory before, so 1 page is stored as 2.
  void OnBeforeSave() override { ++pages; }
  static inline int loads = 0;
};

class RecordFileTest : public testing::Test {
 protected:
  FileSystemDataSource Source() { return {DataModelOf<Diary>(), "", {.path = file_}}; }
  // What the next start finds, which then writes on.
  std::string ReadAndWrite(const std::string& text) {
    // One start of the program: the old text is read before the new one replaces it, and the
    // result of the save is kept for the test.
    auto source = Source();
    source.Load();
    auto found = source.Model<Diary>()->text;
    source.Model<Diary>()->text = text;
    isSaved_ = source.Model<Diary>()->Save();
    return found;
  }
  const Files::Path file_ = Files::DataFolder() / "diary.dat", backup_ = Files::DataFolder() / "diary_bak.dat";
  bool isSaved_ = false;
};
}  // namespace

TEST_F(RecordFileTest, SurvivesWhateverHappensToTheFile) {
  // After two starts the file holds "2" and the backup "1". Harm to the file alone therefore
  // brings back "1", the text of the save before.
  const struct {
    const char* name;
    std::function<void()> harm;
    const char* found;
    bool isSaved;
  } kCases[] = {
      {"nothing", [] {}, "2", true},
      {"lost", [&] { std::filesystem::remove(file_); }, "1", true},
      {"cut", [&] { std::filesystem::resize_file(file_, 9); }, "1", true},
      {"emptied", [&] { std::filesystem::resize_file(file_, 0); }, "1", true},
      {"both cut",
       [&] {
         std::filesystem::resize_file(file_, 9);
         std::filesystem::resize_file(backup_, 9);
       },
       "", true},
      {"can't be opened",  // a folder, for who tests may be root
       [&] {
         std::filesystem::remove(file_);
         std::filesystem::create_directory(file_);
       },
       "1", false},
  };
  for (const auto& [name, harm, found, isSaved] : kCases) {
    // Each case begins without a file or a backup, or the texts of the case before would be found.
    for (const auto& entry : std::filesystem::directory_iterator(Files::DataFolder()))
      std::filesystem::remove_all(entry.path());
    EXPECT_EQ(ReadAndWrite("1"), "") << name;
    EXPECT_EQ(ReadAndWrite("2"), "1") << name;
    harm();
    EXPECT_EQ(ReadAndWrite("3"), found) << name;
    EXPECT_EQ(isSaved_, isSaved) << name;
    // A save that failed must leave the backup as it was, so the next start still finds "1" there.
    // isSaved_ is compared before this call, which sets it anew.
    EXPECT_EQ(ReadAndWrite("4"), isSaved ? "3" : "1") << name;
  }
}

TEST_F(RecordFileTest, IsClosedPeekedAtAndDeleted) {
  auto source = Source();
  EXPECT_EQ(source.Identifier(), "Diary");
  EXPECT_FALSE(source.Save() || source.IsExists());
  source.Load();
  EXPECT_EQ(Diary::loads, 1);
  source.Close(false);
  EXPECT_FALSE(source.IsExists() || source.IsLoaded());
  source.Load();
  // Unlike Close(false) this writes first. The record began anew with 1 page, so Peek finds 2, and
  // peeking does not leave the source loaded.
  source.Close(true);
  EXPECT_EQ(source.Peek<Diary>()->pages, 2);
  EXPECT_FALSE(source.IsLoaded());
  source.Delete();
  EXPECT_FALSE(source.Peek<Diary>());

  std::filesystem::create_directory(file_);  // it can't be read
  source.Load();
  // A source that could not read what is there refuses to write over it. After Delete, Save works
  // without another Load.
  EXPECT_FALSE(source.Save());
  source.Delete();
  EXPECT_TRUE(source.Save());
}

TEST(DataSources, KeepTextsUnderAKey) {
  const auto storage = std::make_shared<InMemoryKeyValueStorage>();
  for (const auto& [format, nonsense] : {std::pair(DataFormat::Json, "[1]"), {DataFormat::Bson, "nonsense"}}) {
    KeyValueDataSource source(DataModelOf<Diary>(), "", "diary", storage, format);
    source.Load();
    source.Model<Diary>()->text = "ü";
    source.Close(true);
    source.Load();
    EXPECT_EQ(source.Model<Diary>()->text, "ü");
    // JSON begins with a brace, while BSON begins with the length of the document.
    EXPECT_EQ(storage->Find("diary")->starts_with('{'), format == DataFormat::Json);
    source.Delete();
    storage->Set("diary", nonsense);
    // Unloads without saving; otherwise the record in memory would be written over the nonsense
    // just stored. The next Load keeps the unreadable text under a second key and starts with a
    // new record.
    source.Close(false);
    source.Load();
    EXPECT_EQ(source.Model<Diary>()->text, "");
    EXPECT_EQ(storage->Find("diary.damaged"), nonsense);
    storage->Remove("diary");
  }
  DataSourceFactory().CreateDefaultKeyValueDataSource(DataModelOf<Diary>(), "", "diary")->Load();
  EXPECT_FALSE(Preferences::Main().Has("diary"));
}

TEST(DataSources, OneThatFailsDoesNotStopTheOthers) {
  struct Failing : KeyValueDataSource {
    using KeyValueDataSource::KeyValueDataSource;
    bool SaveDataModel(const std::string&) override { throw std::runtime_error("full"); }
  };
  const auto storage = std::make_shared<InMemoryKeyValueStorage>();
  DataSourceHub hub;
  hub.Add(std::make_shared<KeyValueDataSource>(DataModelOf<Diary>(), "a", "a", storage));
  // It stands between two that work: "c" is stored only if saving goes on after the exception.
  hub.Add(std::make_shared<Failing>(DataModelOf<Diary>(), "b", "b", storage));
  hub.Add(std::make_shared<KeyValueDataSource>(DataModelOf<Diary>(), "c", "c", storage));
  // Names must be unique in the hub; another storage key does not help.
  EXPECT_THROW(hub.Add(std::make_shared<KeyValueDataSource>(DataModelOf<Diary>(), "c", "d", storage)),
               std::logic_error);
  for (const char* name : {"a", "b", "c"}) hub.Find(name)->Load();
  try {
    hub.SaveAll();
    FAIL();
  } catch (const AggregateError& e) {
    EXPECT_STREQ(e.what(), "One or more exceptions occurred in method 'SaveAll'.\nfull");
  }
  EXPECT_TRUE(storage->Find("a") && storage->Find("c"));
}
