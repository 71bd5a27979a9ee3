/*
 * Checks a cache of JSON records, each stored in a file named after a prefix and an id. The first
 * request reads the file and later ones return the same shared record, so callers see each other's
 * changes until the record is saved or deleted. The other tests cover damaged and unreadable files
 * and ids that are refused.
 */
#include "serialization/json/JsonCache.h"

#include <gtest/gtest.h>

#include "engine/storage/FileWithCopy.h"
#include "foundation/files/Files.h"

namespace qorv {

using Counts = JsonCache<std::map<std::string, int>>;

TEST(JsonCache, ReadsFileOnceAndSavesRecord) {
  EXPECT_EQ(Counts::GetFromCID("EventCounts_", "123"), nullptr);
  const std::string file = Counts::FileFromCID("EventCounts_", "123");
  EXPECT_TRUE(file.ends_with("/EventCounts_123.json"));
  Files::Replace(file, R"({"a":1})");

  Counts::Record record = Counts::GetFromCID("EventCounts_", "123");
  (*record)["b"] = 2;
  Files::Replace(file, "changed behind its back");
  // Compares pointers: the record comes from memory, and the changed file is not read again.
  EXPECT_EQ(Counts::GetFromCID("EventCounts_", "123"), record);
  EXPECT_TRUE(Counts::SaveToStorage(record, "EventCounts_", "123"));
  EXPECT_EQ(Files::Read(file), R"({"a":1,"b":2})");

  // Removes the file and the record in memory. The second call finds nothing and returns false.
  EXPECT_TRUE(Counts::Delete("EventCounts_", "123"));
  EXPECT_FALSE(Counts::Delete("EventCounts_", "123"));
  EXPECT_EQ(Counts::GetFromCID("EventCounts_", "123"), nullptr);
}

TEST(JsonCache, ReturnsEmptyRecordForDamagedFile) {
  const std::string file = Counts::FileFromCID("PromoData", "7");
  Files::Replace(file, R"({"a":1,"b":"no number"})");
  Counts::Record record = Counts::GetFromCID("PromoData", "7");
  ASSERT_NE(record, nullptr);
  // One bad value discards the whole record, including the valid "a". The empty record is cached
  // too, so the repaired file below is not noticed.
  EXPECT_TRUE(record->empty());
  Files::Replace(file, R"({"a":1})");
  EXPECT_EQ(Counts::GetFromCID("PromoData", "7"), record);
}

// A power failure may damage a file that was just saved.
TEST(JsonCache, ReadsCopyOfDamagedFile) {
  const auto record = std::make_shared<std::map<std::string, int>>();
  (*record)["a"] = 1;
  EXPECT_TRUE(Counts::SaveToStorage(record, "EventCounts_", "7", false));
  // The copy must have reached the disk before the file is damaged.
  FileWithCopy::WaitForDisk();
  Files::Replace(Counts::FileFromCID("EventCounts_", "7"), "");
  EXPECT_EQ(*Counts::LoadFromStorage("EventCounts_", "7"), *record);
}

// An exception would abort the login, which reads such a record.
TEST(JsonCache, TreatsUnreadableFileAsMissing) {
  const std::string file = Counts::FileFromCID("LoginData_", "7");
  // Puts a folder where the file should be, so reading it fails.
  Files::MakeFolders(file);
  EXPECT_EQ(Counts::GetFromCID("LoginData_", "7"), nullptr);
  // The obstacle is moved aside, which frees the path for the next save.
  EXPECT_TRUE(Files::Exists(file + ".unreadable"));
  EXPECT_TRUE(Counts::SaveToStorage(std::make_shared<std::map<std::string, int>>(), "LoginData_", "7"));
}

TEST(JsonCache, RejectsIdsThatLeaveTheFolder) {
  const std::string outside = "/../../outside";
  EXPECT_FALSE(Counts::SaveToStorage(std::make_shared<std::map<std::string, int>>(), "X", outside));
  EXPECT_EQ(Counts::GetFromCID("X", outside), nullptr);
  EXPECT_FALSE(Counts::Delete("X", outside));
}

}  // namespace qorv
