/*
 * Checks device facts, memory figures, ids, language, links and network interfaces on the machine
 * that runs the tests. Facts can be overwritten through the reference that Device::Facts returns.
 * Without a player, the tests look at the recorded actions. After SetHasPlayer(true), a link
 * starts the program xdg-open from PATH, which the tests replace with scripts of their own.
 */
#include "engine/device/Device.h"

#include <gtest/gtest.h>
#include <sys/stat.h>

#include "engine/device/Network.h"
#include "engine/frame/MainThread.h"
#include "engine/storage/Preferences.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "tests/support/NewProcess.h"

namespace qorv {
namespace {

TEST(Device, ReportsDeviceFacts) {
  const DeviceFacts& facts = Device::Facts();
  EXPECT_FALSE(facts.name.empty());
  EXPECT_FALSE(facts.model.empty());
  EXPECT_FALSE(facts.system.empty());
  EXPECT_GT(facts.memoryMegabytes, 100);
  int64_t before = Device::ResidentBytes();
  // Filling the vector writes to all 30 MiB, so its pages become resident. The expected growth of
  // 20 MiB leaves a margin for other changes in memory use.
  std::vector<char> large(30 << 20, 'x');
  EXPECT_GT(Device::ResidentBytes() - before, 20 << 20);
  EXPECT_GT(Device::VirtualBytes(), Device::ResidentBytes());
  EXPECT_GE(Device::BatteryLevel(), 0);
  EXPECT_LE(Device::BatteryLevel(), 1);
  // A value set in the facts takes the place of the measured one.
  Device::Facts().residentBytes = 7;
  EXPECT_EQ(Device::ResidentBytes(), 7);
}

// Returns the device ids of two users of this machine, who have this contact id in their preferences.
std::vector<std::string> IdsOfTwoUsers(const std::string& a_contactId) {
  // The path is built before the new processes choose their own folders, so both append to the
  // same file.
  const std::string ids = Folders::Cache() + "/ids";
  for (const char* home : {"ann", "ben"}) {
    InNewProcess([&] {
      ::unsetenv("XDG_DATA_HOME");
      ::unsetenv("XDG_CACHE_HOME");
      ::setenv("HOME", (Folders::Files() + "/" + home).c_str(), 1);
      // With the XDG variables removed, the user's folders depend on HOME, which differs between
      // the two users.
      Folders::Set(Folders::OfUser());
      Preferences::Set("CID", a_contactId);
      Preferences::Set("MachineId", "used if the system has none");
      Files::Append(ids, Device::Facts().deviceId + "\n");
    });
  }
  return Files::ReadLines(ids);
}

TEST(Device, GivesUsersOfOneMachineDifferentIds) {
  const std::vector<std::string> ids = IdsOfTwoUsers("");
  ASSERT_EQ(ids.size(), 2U);
  EXPECT_NE(ids[0], ids[1]);
}

// The first versions did not store the id, which was the same for all users.
TEST(Device, KeepsIdOfFirstVersions) {
  // With this contact id in the preferences, both users must get the same id.
  const std::vector<std::string> ids = IdsOfTwoUsers("1102");
  ASSERT_EQ(ids.size(), 2U);
  EXPECT_EQ(ids[0], ids[1]);
}

// LC_ALL overrides LANG and the other LC variables, so the machine's own settings do not matter.
// From "pt_BR" come the language pt and the country BR.
TEST(Device, ReadsSystemLanguageAndCountry) {
  ::setenv("LC_ALL", "pt_BR.UTF-8", 1);
  EXPECT_EQ(Device::Facts().language, SystemLanguage::Portuguese);
  EXPECT_EQ(Device::Facts().countryCode, "BR");
}

// Signals from the terminal, such as Ctrl-C, are sent to all processes of the game's group.
TEST(Device, StartsBrowserOutsideOfTheGamesProcessGroup) {
  const std::string program = Folders::Files() + "/xdg-open", group = Folders::Files() + "/group";
  // The fifth field of a process's stat file is its process group. The script reads its own and
  // writes it to a file for the test.
  Files::Replace(program, "#!/bin/sh\nread pid name state parent group rest < /proc/$$/stat; echo $group > " + group);
  ::chmod(program.c_str(), S_IRWXU);
  ::setenv("PATH", (Folders::Files() + ":" + std::getenv("PATH")).c_str(), 1);
  Device::SetHasPlayer(true);
  // The script runs in parallel, and the shell creates the file before echo fills it. The loop
  // therefore waits for content and not just for the file.
  Device::OpenLink("https://h/");
  while (!Files::Exists(group) || Files::Size(group) == 0) ::usleep(1000);
  EXPECT_NE(std::stoi(Files::Read(group)), ::getpgrp());
}

TEST(Device, OpensOnlyUrlsWithKnownSchemes) {
  for (const char* address : {"https://h/a b", "mailto:a@b?subject=x", "sms:+123"}) Device::OpenLink(address);
  for (const char* address : {"", "file:///etc/passwd", "-x", "javascript:alert(1)", "intent://x", "http://"}) {
    Device::OpenLink(address);
  }
  Device::Vibrate();
  Device::OpenStorePage("com.example");
  // Comparing the whole list also proves that the refused addresses left no action. The space in
  // the first address has become %20.
  EXPECT_EQ(Device::Actions(), (std::vector<DeviceAction>{{DeviceAction::OpenLink, "https://h/a%20b"},
                                                          {DeviceAction::OpenLink, "mailto:a@b?subject=x"},
                                                          {DeviceAction::OpenLink, "sms:+123"},
                                                          {DeviceAction::Vibrate, ""},
                                                          {DeviceAction::OpenStorePage, "com.example"}}));
}

TEST(Device, ReportsLinksThatCannotBeOpened) {
  std::vector<std::string> failed;
  Device::OnLinkFailed.Add(nullptr, [&](const std::string& a_address) { failed.push_back(a_address); });
  Device::SetHasPlayer(true);
  ::setenv("PATH", Folders::Files().c_str(), 1);
  // PATH now holds just the test's folder, which has no xdg-open yet, so the program cannot start.
  // The failure arrives as a function posted to the main thread, so the loop must run these until
  // it is there.
  Device::OpenLink("https://without/program");
  while (failed.empty()) MainThread::RunPosted();

  const std::string program = Folders::Files() + "/xdg-open";
  // This time the program starts, but its exit code 3 must be reported as a failure too.
  Files::Replace(program, "#!/bin/sh\nexit 3\n");
  ::chmod(program.c_str(), S_IRWXU);
  Device::OpenLink("https://without/browser");
  while (failed.size() < 2) MainThread::RunPosted();
  EXPECT_EQ(failed, (std::vector<std::string>{"https://without/program", "https://without/browser"}));
}

// Without a message, a button that opens a store page would have no effect on computers.
TEST(Device, ReportsMissingStorePageToPlayer) {
  int reports = 0;
  Device::OnStorePageMissing.Add(nullptr, [&] { ++reports; });
  Device::OpenStorePage("com.example");
  EXPECT_EQ(reports, 0);
  Device::SetHasPlayer(true);
  Device::OpenStorePage("com.example");
  EXPECT_EQ(reports, 1);
}

TEST(Network, ListsNetworkInterfaces) {
  bool foundLoopback = false;
  for (const NetworkInterface& one : Network::Interfaces()) {
    EXPECT_FALSE(one.status.empty());
    for (const auto& address : one.addresses) {
      EXPECT_TRUE(address.size() == 4 || address.size() == 16);
      foundLoopback |= address == NetworkInterface::Address{127, 0, 0, 1};
    }
  }
  EXPECT_TRUE(foundLoopback);
  Network::SetKind(NetworkKind::Carrier);
  EXPECT_EQ(Network::Kind(), NetworkKind::Carrier);
}

}  // namespace
}  // namespace qorv
