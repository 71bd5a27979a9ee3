/*
 * Checks the cache that keeps downloads on disk by file name and version, using a small local
 * server with fixed answers. The folders and the query in an address do not count, so a file
 * fetched from one release is found under the address of another. Requests advance only while the
 * test updates them, and some disk work runs on a thread of its own, for which the tests wait
 * before they look at the result.
 */
#include "engine/net/DownloadCache.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <future>

#include "engine/net/Transfers.h"
#include "engine/net/WebRequest.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "foundation/time/Clock.h"
#include "foundation/time/DateTime.h"
#include "server/Listener.h"
#include "tests/support/NewProcess.h"

namespace qorv {
namespace {

using testing::HasSubstr;
using Reply = Listener::Reply;

constexpr uint32_t c_crcOfHello = 0x3610A686;

std::string Kept(const std::string& a_file) {
  return Folders::Cache() + "/Downloads/" + a_file;
}

// Blocks until the request is done. It has to call UpdateAll itself, since no frame loop runs
// here. A checksum of 0 means that the content is not compared.
Ref<WebRequest> Fetched(const std::string& a_url, int a_version, uint32_t a_crc = 0) {
  Ref<WebRequest> request = DownloadCache::Fetch(a_url, a_version, a_crc);
  while (!request->Done()) {
    ::usleep(500);
    WebRequest::UpdateAll();
  }
  return request;
}

// Queues a task behind the work already given to the disk thread and waits for it, so that the
// earlier work is done on return.
void WaitForDisk() {
  std::promise<void> done;
  Transfers::RunOnDiskThread([&] { done.set_value(); });
  done.get_future().wait();
}

class Release : public testing::Test {
 protected:
  // "/none…" returns 404, "/moved" a redirect without a target, every other path "hello".
  Listener m_server{[this](const Listener::Request& a_request) {
    ++m_asked;
    if (a_request.target.starts_with("/none")) return Reply{.status = "404 Not Found"};
    if (a_request.target == "/moved") return Reply{.status = "302 Found", .body = "moved"};
    return Reply{.body = "hello"};
  }};
  std::atomic<int> m_asked = 0;
};

TEST(DownloadCache, KeepsVersionAcrossReleasesAndRestarts) {
  // The download happens in another process, so the checks after it see the folder as a new start
  // of the program would.
  InNewProcess([] {
    Listener server([](const Listener::Request&) { return Reply{.body = "hello"}; });
    EXPECT_TRUE(DownloadCache::Ready());
    EXPECT_FALSE(DownloadCache::Contains("Root.ab", 7));
    EXPECT_EQ(Fetched(server.Address("/r1/Root.ab?x=1"), 7, c_crcOfHello)->Text(), "hello");
    EXPECT_TRUE(DownloadCache::Contains("Root.ab", 7));
  });
  // Leaves behind an unfinished download, which must neither count as version 3 nor stay in the
  // folder.
  Files::Replace(Kept("Lang.ab@3.part"), "half");
  Files::MakeFolders(Kept("A folder/within"));
  EXPECT_TRUE(DownloadCache::Contains("Root.ab", 7));
  EXPECT_TRUE(DownloadCache::Contains("https://h/r2/Root.ab", 7));
  EXPECT_FALSE(DownloadCache::Contains("Root.ab", 8));
  EXPECT_FALSE(DownloadCache::Contains("Lang.ab", 3));
  EXPECT_EQ(Files::List(Folders::Cache() + "/Downloads"), (std::vector<std::string>{"A folder", "Root.ab@7"}));
  // Names under .invalid never resolve, so the content can come only from the disk. Such an answer
  // has no headers.
  Ref<WebRequest> request = Fetched("https://h.invalid/r2/Root.ab", 7, c_crcOfHello);
  EXPECT_EQ(request->Error(), "");
  EXPECT_EQ(request->Text(), "hello");
  EXPECT_TRUE(request->Headers().empty());
}

TEST_F(Release, CachesOnlyValidDownloads) {
  // The body arrives in full but does not have the checksum 1, so the request fails and gives no
  // bytes.
  Ref<WebRequest> wrong = Fetched(m_server.Address("/Root.ab"), 7, 1);
  EXPECT_THAT(wrong->Error(), HasSubstr("CRC Mismatch"));
  EXPECT_EQ(wrong->Bytes(), "");
  Ref<WebRequest> missing = Fetched(m_server.Address("/none/Root.ab"), 7);
  EXPECT_EQ(missing->Error(), "404 Not Found");
  EXPECT_EQ(missing->Headers().at("STATUS"), "HTTP/1.1 404 Not Found");
  EXPECT_NE(Fetched(m_server.Address("/moved"), 7)->Error(), "");
  // Version 0 is downloaded as usual but not kept.
  EXPECT_EQ(Fetched(m_server.Address("/Root.ab"), 0)->Text(), "hello");
  EXPECT_THAT(Files::List(Folders::Cache() + "/Downloads"), testing::IsEmpty());
  EXPECT_FALSE(DownloadCache::Contains("Root.ab", 7));
  EXPECT_FALSE(DownloadCache::Contains("Root.ab", 0));
}

TEST_F(Release, DownloadsLostOrDamagedFilesAgain) {
  std::string url = m_server.Address("/Root.ab");
  Fetched(url, 7);
  // The size stays the same and one letter differs, so only the checksum can reveal the damage.
  Files::Replace(Kept("Root.ab@7"), "hellO");
  EXPECT_EQ(Fetched(url, 7, c_crcOfHello)->Text(), "hello");
  Files::Delete(Kept("Root.ab@7"));
  EXPECT_EQ(Fetched(url, 7)->Text(), "hello");
  // The first fetch, the one after the damage and the one after the loss each had to ask the
  // server.
  EXPECT_EQ(m_asked, 3);
  EXPECT_EQ(Files::Read(Kept("Root.ab@7")), "hello");
}

TEST_F(Release, RemovesLeastRecentlyUsedFiles) {
  const DateTime now = Clock::Utc();
  Files::MakeFolders(Kept(""));
  const std::pair<const char*, int> daysAgo[] = {{"a@1", 40}, {"b@1", 30}, {"c@1", 20}, {"d@1", 160}};
  for (auto [file, days] : daysAgo) {
    Files::Replace(Kept(file), "12345");
    Files::SetLastModified(Kept(file), now - TimeSpan::FromDays(days));
  }
  // Makes "a" the most recently used file, although it was 40 days old. From here on, "b" is the
  // oldest after "d".
  DownloadCache::Touch("a", 1);
  // This would be more than 31 years. The value is cut to the longest expiry, so "d" still goes
  // after 160 days.
  DownloadCache::SetExpiry(1'000'000'000);  // exceeds c_longestExpiry
  WaitForDisk();
  EXPECT_FALSE(DownloadCache::Contains("d", 1));
  // The files a, b and c fill the 15 bytes exactly. The five bytes of "e" need room, so "b" has to
  // go.
  DownloadCache::SetLargestSize(15);
  Fetched(m_server.Address("/e"), 1);
  EXPECT_FALSE(DownloadCache::Contains("b", 1));
  // Ten days remove "c", which is 20 days old, but neither the touched "a" nor the new "e".
  DownloadCache::SetExpiry(10 * 86400);
  WaitForDisk();
  EXPECT_EQ(Files::List(Kept("")), (std::vector<std::string>{"a@1", "e@1"}));
  EXPECT_TRUE(DownloadCache::Contains("a", 1));
  EXPECT_TRUE(DownloadCache::Contains("e", 1));
}

}  // namespace
}  // namespace qorv
