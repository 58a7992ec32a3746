/*
 * Checks the helpers for paths, for searching and copying folders, for XML documents and for names
 * made from the application settings. The file tests work in a temporary folder with a small tree,
 * built anew for each test and removed after it. A search that finds nothing reports it in its
 * result, while a call with senseless arguments throws. Several tests look at the disk after a
 * refused call, to see what it left behind.
 */
#include "engine/platform/files.h"

#include "core/platform/target_settings.h"
#include "toolkit/files/directories.h"
#include "toolkit/files/file_search.h"
#include "toolkit/files/paths.h"
#include "toolkit/files/xml.h"
#include "toolkit/platform/application_names.h"

namespace fs = std::filesystem;

namespace {
class FilesTest : public testing::Test {
 protected:
  FilesTest() {
    // Each file contains its own relative path, so a copy can be recognised by its text. Writing
    // also creates the folders. folder_ is ready here because members are initialised before the
    // constructor's body runs.
    for (const char* file : {"a/b/c/deep.txt", "a/b/near.json", "a/high.txt"})
      FileSearch::ReplaceAllText(At(file), file);
  }
  ~FilesTest() override { fs::remove_all(folder_); }
  std::string At(const std::string& path) const { return Paths::Combine(folder_, path); }
  std::string folder_ = Files::MakeTemporaryFolder().string();
};
std::string ProblemOf(const std::function<void()>& call) {
  try {
    call();
  } catch (const std::exception& e) {
    return e.what();
  }
  return "";
}
}  // namespace

TEST(Paths, HaveOneForm) {
  EXPECT_EQ(Paths::Normalize(" a\\b\\c.txt "), "a/b/c.txt");
  EXPECT_EQ(Paths::Combine("a", "b\\c", "d.txt"), "a/b/c/d.txt");
  // An absolute part discards what stands before it.
  EXPECT_EQ(Paths::Combine("a", "/b"), "/b");
  EXPECT_EQ(Paths::GetDirectoryName("a\\b.txt"), "a");
  EXPECT_EQ(Paths::GetDirectoryName("b.txt"), std::nullopt);
  EXPECT_EQ(Paths::GetDirectoryName("/"), std::nullopt);
  EXPECT_EQ(Paths::GetFileName("a\\b.tar.gz "), "b.tar.gz");
  // Only the last extension is cut off, so .tar stays.
  EXPECT_EQ(Paths::GetFileNameWithoutExtension("a/b.tar.gz"), "b.tar");
  EXPECT_TRUE(fs::exists(Paths::Combine(Paths::ProjectSettings(), "TargetSettings.json")));
}

TEST_F(FilesTest, AreFoundByPattern) {
  EXPECT_EQ(FileSearch::Find(At("a"), "*.json").Result, At("a/b/near.json"));
  EXPECT_EQ(FileSearch::Find(At("a"), "d??p.txt").Result, At("a/b/c/deep.txt"));
  EXPECT_EQ(Directories::Find(folder_, "c").Result, At("a/b")) << "the folder that holds it";
  EXPECT_EQ(FileSearch::Find(At("a"), "*.png").Message,
            fmt::format("File [*.png] not found within at path [{}]", At("a")));
  // The search looks at what lies inside the given folder; the folder's own name does not count as
  // a match.
  EXPECT_EQ(Directories::Find(At("a/b/c"), "c").Message, fmt::format("Directory not found at [{}]", At("a/b/c")));
  EXPECT_TRUE(FileSearch::FindInAssets("TargetSettings.json").IsSuccess);
}

TEST_F(FilesTest, AreFoundUpwards) {
  const std::string deep = At("a/b/c");
  // From a/b/c one step up is a/b and two are a, where high.txt lies. One step is therefore too
  // few.
  EXPECT_EQ(FileSearch::Find(deep, "high.txt", 2).Result, At("a/high.txt"));
  EXPECT_EQ(FileSearch::Find(deep, "high.txt", 1).Message,
            fmt::format("File [high.txt] not found within at path [{}] with upwards depth of [1]", deep));
  // The slash at the end must not use up a step, or a would be out of reach with two.
  EXPECT_EQ(Directories::Find(deep + "/", "b", 2).Result, At("a"));
  EXPECT_EQ(Directories::Find(deep, "none", 1).Message,
            fmt::format("Directory not found at [{}] and within [1] steps upwards", deep));
}

TEST_F(FilesTest, CallsThatMakeNoSenseThrow) {
  EXPECT_EQ(ProblemOf([] { FileSearch::Find(" ", "x"); }), "Invalid arguments: location -> [ ], pattern -> [x]");
  EXPECT_EQ(ProblemOf([] { Directories::Find("/nowhere", "x"); }), "Directory [/nowhere] doesn't exist");
  EXPECT_THROW(Directories::Find(folder_, "a", 0), std::out_of_range);
  // The folder is created before the missing file name is noticed: IsEmpty is false for a folder
  // that doesn't exist, so the check below shows that it is there.
  EXPECT_EQ(ProblemOf([&] { FileSearch::ReplaceAllText(At("data/"), ""); }),
            "File name is null or empty. Path: " + At("data/"));
  EXPECT_TRUE(Directories::IsEmpty(At("data")));
  EXPECT_THROW(FileSearch::ReplaceAllText("x.txt", ""), std::logic_error);
}

TEST_F(FilesTest, CopyReplacesTheTarget) {
  FileSearch::ReplaceAllText(At("copy"), "old.txt", "old");
  // The target is replaced as a whole, not merged, so the old file in it disappears.
  Directories::Copy(At("a"), At("copy"));
  EXPECT_EQ(Files::Read(At("copy/b/c/deep.txt")), "a/b/c/deep.txt");
  EXPECT_FALSE(fs::exists(At("copy/old.txt")));
}
TEST_F(FilesTest, CopyNeverEatsItsSource) {
  // The source itself, a folder around it and a folder inside it are refused, also when written
  // with dots or a final slash. Clearing such a target would delete the files that are to be
  // copied.
  for (const auto& target : {At("a/b"), At("a"), At("a/b/c/new"), At("a/b/../b"), folder_ + "/a/b/"})
    EXPECT_THROW(Directories::Copy(At("a/b"), target), std::invalid_argument) << target;
  // A missing source has to be noticed before the target is cleared, or a would be lost for
  // nothing.
  EXPECT_THROW(Directories::Copy(At("none"), At("a")), fs::filesystem_error);
  EXPECT_EQ(Files::Read(At("a/b/near.json")), "a/b/near.json");
  EXPECT_FALSE(fs::exists(At("a/b/c/new")));
}

TEST_F(FilesTest, EmptyFolders) {
  Directories::Create({At("e/f"), At("g")});
  EXPECT_TRUE(Directories::IsEmpty(At("e/f")));
  // A folder that holds just another folder is not empty.
  EXPECT_FALSE(Directories::IsEmpty(At("e")) || Directories::IsEmpty(At("none")));
  // Files with the listed extensions are ignored, whatever their case.
  EXPECT_TRUE(Directories::IsEmpty(At("a/b/c"), {".TXT"}));
  EXPECT_FALSE(Directories::IsEmpty(At("a"), {".txt"})) << "there is another file, deep below";
  Directories::DeleteIfEmpty({At("e"), At("g"), At("none")});
  EXPECT_TRUE(fs::exists(At("e")) && !fs::exists(At("g")));
  Directories::Delete(At("e"));
  EXPECT_FALSE(fs::exists(At("e")));
  // Files in deeper folders are left out.
  EXPECT_EQ(Directories::GetFiles(At("a")), std::vector{At("a/high.txt")});
}

TEST_F(FilesTest, Xml) {
  const std::string file = At("xml/list.xml");
  auto document = Xml::GetOrCreate(file);
  EXPECT_FALSE(document.first_child());
  document.append_child("list").append_attribute("of") = "bats";
  // The folder must exist by now, since save_file does not create one; GetOrCreate has made it.
  ASSERT_TRUE(document.save_file(file.c_str()));
  EXPECT_STREQ(Xml::GetOrCreate(file).child("list").attribute("of").value(), "bats");
  FileSearch::WriteAllText(file, "<list");
  // A damaged file is reported and not replaced by a new document.
  EXPECT_THROW(Xml::GetOrCreate(file), std::runtime_error);
  EXPECT_THROW(Xml::Create("list.xml"), std::runtime_error);
}

TEST(ApplicationNames, MakeNamesForItsThings) {
  auto& own = TargetSettings::Instance().androidSettings;
  // The settings are shared by the whole program, so they are put back at the end.
  const auto before = std::exchange(own, {.applicationName = " My.Game", .applicationCompany = "Ac Me "});
  // Company, application and name are trimmed and joined; blanks and dots inside them become
  // underscores.
  EXPECT_EQ(ApplicationNames::GetUniqueId("Game.Settings.Audio"), "Ac_Me_My_Game_Game_Settings_Audio");
  EXPECT_EQ(ApplicationNames::GetUniqueId("Game.Settings.Audio", " pre ", "beta"),
            "pre_Ac_Me_My_Game_Game_Settings_Audio_beta");
  own = before;
}
