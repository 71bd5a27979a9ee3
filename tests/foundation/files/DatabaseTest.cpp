#include "foundation/files/Database.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <limits>

#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "tests/support/NewProcess.h"

namespace qorv {
namespace {

class DatabaseTest : public testing::Test {
 protected:
  DatabaseTest() { m_database.Execute("create table ledger (id integer primary key, cid text, amount bigint)"); }
  size_t Count() { return m_database.Query("select * from ledger").size(); }

  Database m_database = Database::InMemory();
};

TEST_F(DatabaseTest, StoresValuesUnchanged) {
  const std::string name = "x'); drop table ledger; --";
  m_database.Execute("insert into ledger (cid, amount) values (?, ?)", name, std::numeric_limits<int64_t>::min());
  EXPECT_EQ(m_database.LastInsertId(), 1);
  std::optional<std::string> absent;
  m_database.Execute("insert into ledger (cid, amount) values (?, ?)", absent, 0);

  auto rows = m_database.Query("select * from ledger where cid = ?", name);
  ASSERT_EQ(rows.size(), 1u);
  EXPECT_EQ(rows[0].Text("cid"), name);
  EXPECT_EQ(rows[0].Integer("amount"), std::numeric_limits<int64_t>::min());

  rows = m_database.Query("select * from ledger where cid is null");
  ASSERT_EQ(rows.size(), 1u);
  EXPECT_TRUE(rows[0].IsNull("cid"));
  EXPECT_EQ(rows[0].Text("cid"), "");
  EXPECT_THROW(rows[0].Text("no such column"), DatabaseError);
}

TEST_F(DatabaseTest, RollsBackUncommittedTransactions) {
  try {
    Database::Transaction transaction(m_database);
    m_database.Execute("insert into ledger (id) values (?)", 1);
    m_database.Execute("insert into ledger (id) values (?)", 1);
    transaction.Commit();
    FAIL() << "the key was given twice";
  } catch (const DatabaseError& error) {
    EXPECT_EQ(error.kind, DatabaseError::Other);
  }
  EXPECT_EQ(Count(), 0u);

  Database::Transaction transaction(m_database);
  m_database.Execute("insert into ledger (id) values (?)", 1);
  transaction.Commit();
  EXPECT_EQ(Count(), 1u);
}

TEST_F(DatabaseTest, RejectsInvalidStatements) {
  EXPECT_THROW(m_database.Execute("insert into ledger (id) values (?)"), DatabaseError) << "a value is missing";
  EXPECT_THROW(m_database.Execute("delete from ledger; delete from ledger"), DatabaseError);
  EXPECT_THROW(m_database.Execute("nonsense"), DatabaseError);
}

TEST(Database, PersistsAndDetectsInvalidFiles) {
  std::string path = Folders::Files() + "/Ledger.db";
  {
    Database(path).Execute("create table t (x integer)");
  }
  EXPECT_TRUE(Database(path).Query("select * from t").empty());

  Files::Replace(path, "this is no database, whatever its name may say of it");
  EXPECT_THROW(Database(path).Query("select * from t"), DatabaseError);
  EXPECT_THROW(Database(Folders::Files() + "/missing/Ledger.db"), DatabaseError);
}

TEST(Database, CanChangeFileOfAnotherUser) {
  const std::string path = Folders::Files() + "/Ledger.db";
  {
    Database(path).Execute("create table t (x integer)");
  }
  std::filesystem::permissions(path, std::filesystem::perms(0444));
  InNewProcess([&] {
    if (::geteuid() == 0) {  // root can write to every file, so use another user
      constexpr uid_t c_nobody = 65534;
      for (const std::string& folder : {Folders::Files() + "/..", Folders::Files()}) {
        ASSERT_EQ(::chown(folder.c_str(), c_nobody, c_nobody), 0);
      }
      ASSERT_EQ(::setuid(c_nobody), 0);
    }
    Database(path).Execute("insert into t values (1)");
  });
  EXPECT_EQ(Database(path).Query("select * from t").size(), 1U);
}

}  // namespace
}  // namespace qorv
