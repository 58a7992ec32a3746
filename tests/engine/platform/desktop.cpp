/*
 * Checks links, secrets, notifications, mail, reachability and locale as they work on a Linux
 * desktop, without touching the user's own. The fixture gives a test its own folder, points the
 * session bus at an address where nobody listens, and steps a world until an answer is there.
 * Tests that need a desktop create a FakeDesktop and compare the calls it recorded. Where the
 * machine lacks a program or a permission, the test is skipped.
 */
#include <gio/gio.h>
#include <net/if.h>
#include <net/route.h>
#include <sched.h>
#include <signal.h>
#include <sys/ioctl.h>
#include <sys/socket.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

#include <fstream>

#include "engine/log.h"
#include "engine/platform/files.h"
#include "engine/platform/links.h"
#include "engine/platform/locale.h"
#include "engine/platform/network.h"
#include "engine/platform/notifications.h"
#include "engine/platform/secrets.h"
#include "engine/platform/sharing.h"
#include "engine/scene/services.h"
#include "engine/scene/world.h"
#include "engine/time/clock.h"
#include "tests/support/fake_desktop.h"

namespace {
using namespace std::chrono_literals;

class DesktopTest : public testing::Test {
 protected:
  void SetUp() override {
    std::filesystem::create_directories(folder_);
    Files::SetDataFolder(folder_ / "data");
    // Without this the tests would reach the keyring and the notifications of whoever runs them.
    setenv("DBUS_SESSION_BUS_ADDRESS", "unix:path=/nonexistent", 1);
  }
  void TearDown() override { std::filesystem::remove_all(folder_); }
  // Gives up after 500 rounds of 10 ms, about five seconds. The condition is asked once more at
  // the end, so a success in the last round still counts.
  bool StepUntil(const std::function<bool()>& isOver) {
    for (int i = 0; i < 500 && !isOver(); ++i) {
      world_.Step();
      std::this_thread::sleep_for(10ms);
    }
    return isOver();
  }
  std::optional<std::string> ReadSecret(const std::string& name) {
    auto task = Secrets::Read(name);
    EXPECT_TRUE(StepUntil([&] { return task.Done(); }));
    return task.Result();
  }
  // The process id keeps test processes that run side by side out of each other's folder.
  std::filesystem::path folder_ = std::filesystem::temp_directory_path() / ("desktop-" + std::to_string(getpid()));
  Services services_;
  // Built from services_, so it has to be declared after it; members are destroyed in reverse
  // order.
  World world_{services_};
};

TEST_F(DesktopTest, LinksOpenInTheBrowserOnly) {
  const auto opened = folder_ / "opened";
  // A script in place of the real xdg-open records the number of its arguments and the first one.
  // It writes to another name and then moves the file, so that once the file exists it is
  // complete. A streamed path comes with double quotes, which the shell takes as one word.
  std::ofstream(folder_ / "xdg-open") << "#!/bin/sh\nprintf '%s|%s' \"$#\" \"$1\" > " << opened << ".new\nmv " << opened
                                      << ".new " << opened << "\n";
  std::filesystem::permissions(folder_ / "xdg-open", std::filesystem::perms::owner_all);
  const std::string path = std::getenv("PATH");
  setenv("PATH", (folder_.string() + ":" + path).c_str(), 1);
  // Full of characters that a shell would act on. It must arrive as exactly one argument and
  // unchanged, and the capital letters of the scheme must not matter.
  const std::string url = "HTTPS://example.com/?a=1&b=$(touch${IFS}evil);'\"`x`";
  EXPECT_TRUE(Links::Open(url));
  ASSERT_TRUE(StepUntil([&] { return std::filesystem::exists(opened); }));
  EXPECT_EQ(Files::Read(opened), "1|" + url);
  // Removed so that the check after the refused links would show if one of them had started the
  // script.
  std::filesystem::remove(opened);
  for (const char* wrong : {"", "file:///etc/passwd", "example.com", "--help", "javascript:alert(1)", "http:/x",
                            "http://a b", "https://a\nb", "mailto:a@b"})
    EXPECT_FALSE(Links::Open(wrong)) << wrong;
  EXPECT_FALSE(Links::OpenPage("pages/missing.html"));
  EXPECT_FALSE(std::filesystem::exists(opened));
  EXPECT_TRUE(Links::OpenPage("pages/terms.html"));
  ASSERT_TRUE(StepUntil([&] { return std::filesystem::exists(opened); }));
  EXPECT_TRUE(Files::Read(opened).ends_with("assets/pages/terms.html"));
  // With no xdg-open to be found, even a good link must report failure.
  setenv("PATH", "/nonexistent", 1);
  EXPECT_FALSE(Links::Open("https://example.com"));
  // The environment belongs to the whole process, so later tests would otherwise miss their
  // programs.
  setenv("PATH", path.c_str(), 1);
}

TEST_F(DesktopTest, SecretsWithoutAKeyring) {
  std::string log;
  // Collects all messages, so that the end of the test can check that no secret was written to the
  // log.
  const LogListener listener([&](LogLevel, std::string_view text) { log += text; });
  EXPECT_EQ(ReadSecret("key"), "");
  Secrets::Store("key", "old");
  // Storing under the same name replaces the value. The quote and the line break have to survive
  // the JSON file.
  Secrets::Store("key", "s3cr\"et\n");
  Secrets::Store("other", "x");
  EXPECT_EQ(ReadSecret("key"), "s3cr\"et\n");
  const auto file = folder_ / "data/secrets.json";
  struct stat info {};
  ASSERT_EQ(stat(file.c_str(), &info), 0);
  // Only the owner may read or write the file.
  EXPECT_EQ(info.st_mode & 0777, 0600u);
  Secrets::Delete("key");
  EXPECT_EQ(ReadSecret("key"), "");
  EXPECT_EQ(ReadSecret("other"), "x");
  // Secrets belong to the current data folder: after the switch the name is unknown.
  Files::SetDataFolder(folder_ / "elsewhere");
  EXPECT_EQ(ReadSecret("other"), "");
  Files::SetDataFolder(folder_ / "data");
  // The JSON breaks off within a string. Reading must give an empty value and a message about the
  // damage, but the message must not quote the content.
  Files::WriteAtomically(file, "{\"other\": \"s3cret");
  EXPECT_EQ(ReadSecret("other"), "");
  EXPECT_NE(log.find("damaged"), std::string::npos);
  EXPECT_EQ(log.find("s3cr"), std::string::npos);
}

TEST_F(DesktopTest, NotificationsComeWhenDueUntilCancelled) {
  if (!std::filesystem::exists("/usr/bin/dbus-daemon")) GTEST_SKIP() << "needs dbus-daemon";
  FakeDesktop desktop;
  const auto told = [&](std::string_view end) {  // no step of the game is needed
    // After about five seconds it returns what has come so far, so that a failed comparison shows
    // it.
    for (int i = 0; i < 500 && !desktop.Calls().ends_with(end); ++i) std::this_thread::sleep_for(10ms);
    return desktop.Calls();
  };
  // The clock stands still at 1,000,000 s UTC with an offset of one hour, so local time is
  // 1,003,600 s. A notification for now is due at once, and now + 1s stays one second ahead
  // however long the test has taken.
  Clock::Main().utcNow = [] { return std::chrono::sys_seconds(1'000'000s); };
  Clock::Main().utcOffset = [](Clock::Calendar) { return 3600s; };
  const std::chrono::local_seconds now{1'000'000s + 3600s};
  Notifications::Schedule({.title = "Bear", .text = "1 < 2 & more"}, now);
  const int second = Notifications::Schedule({.title = "Second"}, now + 1s);
  const int never = Notifications::Schedule({.title = "Never"}, now + 1s);
  // The text is escaped as markup, so < arrives as &lt; and & as &amp;.
  EXPECT_EQ(told(";"), "+41 Bear/1 &lt; 2 &amp; more;");
  Notifications::Cancel(never);
  EXPECT_EQ(told("Second/;"), "+41 Bear/1 &lt; 2 &amp; more;+42 Second/;");
  Notifications::Schedule({.title = "Never"}, now + 1s);
  // The second one is already on display as 42, so cancelling it has to take it down, which is
  // recorded as -42. CancelAll then takes down 41 and drops the one still waiting.
  Notifications::Cancel(second);
  Notifications::CancelAll();
  // Longer than the second that was left, so a notification that survived the cancelling would
  // have shown up by now.
  std::this_thread::sleep_for(1200ms);
  EXPECT_TRUE(told("-42;-41;").ends_with("Second/;-42;-41;")) << desktop.Calls();
}

TEST_F(DesktopTest, LettersAreSentByTheDesktop) {
  if (!std::filesystem::exists("/usr/bin/dbus-daemon")) GTEST_SKIP() << "needs dbus-daemon";
  const auto send = [this](const std::string& subject) {
    auto letter = Sharing::Email(subject, "https://example.com");
    EXPECT_TRUE(StepUntil([&] { return letter.Done(); }));
    return letter.Result();
  };
  // There is no desktop yet, so this fails and is missing from the recorded calls below.
  EXPECT_FALSE(send("to nobody"));
  FakeDesktop desktop;
  EXPECT_TRUE(send("Come & play"));
  // The fake desktop records this letter too, but the result must be false.
  EXPECT_FALSE(send("cancel"));
  EXPECT_EQ(desktop.Calls(), "mail Come & play/https://example.com;mail cancel/https://example.com;");
}

TEST_F(DesktopTest, NothingWaitsForADesktopThatIsNotThere) {
  // The empty time is the epoch, so this is due at once and is tried although there is no bus.
  Notifications::Schedule({.title = "Lost"}, {});
  world_.Step();
  world_.Step();
  Notifications::CancelAll();
  EXPECT_EQ(ReadSecret("key"), "");
}

// In a network of its own: first only itself, then with a way out.
TEST_F(DesktopTest, ReachabilityFollowsTheRoutes) {
  // Leaving the network namespace can't be taken back simply, so a child does it. Its exit code
  // tells the outcome: 77 for no permission, 1 to 4 for the step that failed, 0 for success.
  const pid_t child = fork();
  if (child == 0) {
    if (unshare(CLONE_NEWNET) != 0) _exit(77);
    if (Network::IsReachable()) _exit(1);
    const int control = socket(AF_INET, SOCK_DGRAM, 0);
    ifreq loopback{};
    strcpy(loopback.ifr_name, "lo");
    loopback.ifr_flags = IFF_UP | IFF_RUNNING;
    // Loopback is up now, but it leads only back to this machine and must not count as reachable.
    if (ioctl(control, SIOCSIFFLAGS, &loopback) != 0 || Network::IsReachable()) _exit(2);
    char device[] = "lo";
    rtentry route{};
    // Destination and mask stay zero, which makes this the default route. It leads to loopback,
    // which is enough, since only the routes are looked at.
    route.rt_dst.sa_family = route.rt_genmask.sa_family = route.rt_gateway.sa_family = AF_INET;
    route.rt_flags = RTF_UP;
    route.rt_dev = device;
    if (ioctl(control, SIOCADDRT, &route) != 0) _exit(3);
    _exit(Network::IsReachable() ? 0 : 4);
  }
  int status = 0;
  waitpid(child, &status, 0);
  if (WEXITSTATUS(status) == 77) GTEST_SKIP() << "may not make a network";
  EXPECT_EQ(WEXITSTATUS(status), 0);
}

TEST(LocaleTest, CountryAndLanguage) {
  struct Case {
    const char *all, *messages, *lang, *country, *language;
  };
  // The first variable that isn't empty decides, in the order LC_ALL, LC_MESSAGES, LANG. In
  // ast_es@euro the language ends at the underscore and the country at the @, and es becomes ES. C
  // and POSIX name no language and also hide the variables after them: C in LC_ALL hides en_US.
  // The 419 in es_419 is a region and no country.
  for (const auto& [all, messages, lang, country, language] : {Case{"", "", "de_AT.UTF-8", "AT", "de"},
                                                               {"pt_BR", "de_DE", "en_US", "BR", "pt"},
                                                               {"", "ast_es@euro", "en_US", "ES", "ast"},
                                                               {"C", "", "en_US.UTF-8", "", ""},
                                                               {"", "", "C.UTF-8", "", ""},
                                                               {"POSIX", "", "", "", ""},
                                                               {"", "", "", "", ""},
                                                               {"", "", "eo", "", "eo"},
                                                               {"", "", "es_419", "", "es"}}) {
    setenv("LC_ALL", all, 1);
    setenv("LC_MESSAGES", messages, 1);
    setenv("LANG", lang, 1);
    EXPECT_EQ(Locale::Country(), country) << all << messages << lang;
    EXPECT_EQ(Locale::Language(), language) << all << messages << lang;
  }
}
}  // namespace
