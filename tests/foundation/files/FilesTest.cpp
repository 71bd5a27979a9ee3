#include "foundation/files/Files.h"

#include <gtest/gtest.h>
#include <sys/stat.h>
#include <unistd.h>

#include <atomic>
#include <thread>

#include "foundation/files/Folders.h"
#include "foundation/time/DateTime.h"

namespace qorv {
namespace {

using Lines = std::vector<std::string>;

FileError::Kind KindOf(const std::function<void()>& a_call) {
  try {
    a_call();
  } catch (const FileError& error) {
    return error.kind;
  }
  ADD_FAILURE() << "no error";
  return FileError::InputOutput;
}

TEST(Files, WritesAndReadsBinaryData) {
  std::string path = Folders::Files() + "/bytes";
  std::string bytes("a\0\r\n\xFF", 5);
  Files::Replace(path, "something longer than the bytes that follow");
  Files::Replace(path, bytes);
  EXPECT_EQ(Files::Read(path), bytes);
  Files::Append(path, "more");
  EXPECT_EQ(Files::Read(path), bytes + "more");
  EXPECT_EQ(Files::Size(path), 9);
  EXPECT_EQ(Files::List(Folders::Files()), Lines{"bytes"});
  EXPECT_TRUE(Files::Delete(path));
  EXPECT_FALSE(Files::Delete(path));
}

TEST(Files, ReadsAndSetsModificationTime) {
  std::string path = Folders::Files() + "/dated";
  Files::Replace(path, "");
  struct stat facts;
  ASSERT_EQ(::stat(path.c_str(), &facts), 0);
  EXPECT_EQ(Files::LastModified(path).ToUnixMilliseconds() / 1000, facts.st_mtim.tv_sec);
  EXPECT_EQ(Files::LastModified(path).Kind(), DateTimeKind::Utc);
  DateTime moment(DateTime(2024, 3, 5).Ticks() + 1234567, DateTimeKind::Utc);
  Files::SetLastModified(path, moment);
  EXPECT_EQ(Files::LastModified(path), moment);
}

TEST(Files, ReplacesAtomicallyForConcurrentReaders) {
  std::string path = Folders::Files() + "/shared";
  Files::Replace(path, std::string(50000, 'a'));
  std::atomic<bool> stop = false;
  auto write = [&](char a_letter) {
    while (!stop) Files::Replace(path, std::string(50000, a_letter));
  };
  std::thread first(write, 'a'), second(write, 'b');
  for (int i = 0; i < 200; ++i) {
    std::string content = Files::Read(path);
    ASSERT_EQ(content, std::string(50000, content.at(0)));
  }
  stop = true;
  first.join();
  second.join();
}

TEST(Files, KeepsOldContentIfReplaceFails) {
  std::string folder = Folders::Files() + "/taken/inside";
  Files::MakeFolders(folder);
  EXPECT_THROW(Files::Replace(Folders::Files() + "/taken", "x"), FileError);
  EXPECT_EQ(Files::List(Folders::Files()), Lines{"taken"});
  EXPECT_TRUE(Files::Exists(folder));
}

TEST(Files, SplitsLinesAtAllLineEnds) {
  std::string path = Folders::Files() + "/lines";
  Files::Replace(path, "\xEF\xBB\xBFone\r\ntwo\n\nfour\rfive");
  EXPECT_EQ(Files::ReadLines(path), (Lines{"one", "two", "", "four", "five"}));
  Files::Replace(path, "one\n");
  EXPECT_EQ(Files::ReadLines(path), Lines{"one"});
}

TEST(Files, DistinguishesKindsOfErrors) {
  std::string folder = Folders::Files();
  EXPECT_EQ(KindOf([&] { Files::Read(folder + "/none"); }), FileError::Missing);
  EXPECT_EQ(KindOf([&] { Files::Replace(folder + "/none/file", ""); }), FileError::Missing);
  EXPECT_EQ(KindOf([&] { Files::List(folder + "/none"); }), FileError::Missing);
  EXPECT_EQ(KindOf([&] { Files::Read(folder); }), FileError::Refused);
  EXPECT_EQ(KindOf([&] { Files::Append("/dev/full", "x"); }), FileError::InputOutput);
}

TEST(Files, RejectsNamesThatLeaveTheFolder) {
  EXPECT_EQ(Files::Join("/f", "a.json"), "/f/a.json");
  EXPECT_EQ(Files::Join("/f", "a/./b/../c/"), "/f/a/c");
  for (std::string name : {"", ".", "..", "/etc/passwd", "../f2/x", "a/../../x", "a/.."}) {
    EXPECT_EQ(KindOf([&] { Files::Join("/f", name); }), FileError::Refused) << name;
  }
  EXPECT_EQ(KindOf([&] { Files::Join("/f", std::string_view("a\0b", 3)); }), FileError::Refused);
}

TEST(Folders, NormalisesPathsAndRestrictsPermissions) {
  std::string root = Folders::Application();
  Files::MakeFolders(root + "/own/files");  // with permissions for everyone
  Folders::Set(
      {.files = root + "/own/files/", .cache = root + "/own/cache//", .data = ".", .external = {}, .application = "/"});
  EXPECT_EQ(Folders::Files(), root + "/own/files");
  EXPECT_EQ(Folders::Cache(), root + "/own/cache");
  EXPECT_EQ(Folders::Data().front(), '/');
  EXPECT_NE(Folders::Data().back(), '/');
  EXPECT_EQ(Folders::External(), "");
  struct stat facts;
  ASSERT_EQ(::stat(Folders::Files().c_str(), &facts), 0);
  EXPECT_EQ(facts.st_mode & 077, 0u) << "others can read the player's files";
}

}  // namespace
}  // namespace qorv
