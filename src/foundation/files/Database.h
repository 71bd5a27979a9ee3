// A connection to an SQLite file, such as the currency ledger or the purchase journal. Values can only be passed as
// bound parameters, and the text of a statement is a compile-time constant, so SQL injection is impossible.
//
//   db.Execute("insert into ledger (cid, amount) values (?, ?)", cid, -7);
//   for (const DatabaseRow& row : db.Query("select * from ledger")) Add(row.Text("cid"), row.Integer("amount"));
//
// Failures throw DatabaseError. Several threads may share a connection; its statements run one at a time.
#pragma once

#include <array>
#include <concepts>
#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

struct sqlite3;

namespace qorv {

struct DatabaseError : std::runtime_error {
  enum Kind {
    Busy,     // another connection locked the file for too long
    Full,     // the disk is full
    Damaged,  // the file is damaged or not a database
    Other,    // an input/output error, a violated constraint, an invalid statement
  };

  DatabaseError(Kind a_kind, const std::string& a_message) : std::runtime_error(a_message), kind(a_kind) {}

  Kind kind;
};

// The text of a statement. Can only be constructed from a compile-time constant.
struct Sql {
  const char* text;
  consteval Sql(const char* a_text) : text(a_text) {}
};

// Null, an integer or a text.
class DatabaseValue : public std::variant<std::monostate, int64_t, std::string> {
 public:
  DatabaseValue() = default;
  DatabaseValue(std::nullptr_t) {}
  template <std::integral T>
  DatabaseValue(T a_value) : variant(static_cast<int64_t>(a_value)) {}
  DatabaseValue(std::string a_value) : variant(std::move(a_value)) {}
  DatabaseValue(std::string_view a_value) : variant(std::string(a_value)) {}
  DatabaseValue(const char* a_value) : variant(std::string(a_value)) {}
  template <class T>
  DatabaseValue(const std::optional<T>& a_value) : DatabaseValue(a_value ? DatabaseValue(*a_value) : DatabaseValue()) {}
};

// A row of a query's result. Reading a column that the result does not have throws DatabaseError. Null reads as 0 or
// "".
class DatabaseRow {
 public:
  bool IsNull(std::string_view a_column) const;
  int64_t Integer(std::string_view a_column) const;
  std::string Text(std::string_view a_column) const;

 private:
  friend class Database;
  const DatabaseValue& At(std::string_view a_column) const;

  std::shared_ptr<const std::vector<std::string>> m_columns;
  std::vector<DatabaseValue> m_values;
};

class Database {
 public:
  // Opens the file, and creates it if it is missing. Every statement waits up to half a second for other connections.
  explicit Database(const std::string& a_path);
  static Database InMemory();  // for tests
  ~Database();
  Database(Database&&) noexcept;
  Database& operator=(Database&&) noexcept;

  template <class... Values>
  void Execute(Sql a_sql, const Values&... a_values) {
    Run(a_sql, std::array<DatabaseValue, sizeof...(Values)>{DatabaseValue(a_values)...});
  }
  template <class... Values>
  std::vector<DatabaseRow> Query(Sql a_sql, const Values&... a_values) {
    return Run(a_sql, std::array<DatabaseValue, sizeof...(Values)>{DatabaseValue(a_values)...});
  }

  // True if the file cannot be made writable. It can be read, but every change throws.
  bool IsReadOnly() const;
  int64_t LastInsertId() const;

  // The statements up to Commit take effect together. Without Commit the destructor rolls them back.
  class Transaction {
   public:
    explicit Transaction(Database& a_database);
    ~Transaction();
    Transaction(const Transaction&) = delete;
    Transaction& operator=(const Transaction&) = delete;
    void Commit();

   private:
    Database& m_database;
    bool m_isOpen = true;
  };

 private:
  struct Close {
    void operator()(sqlite3* a_connection) const;
  };

  std::vector<DatabaseRow> Run(Sql a_sql, std::span<const DatabaseValue> a_values);
  [[noreturn]] void Throw(std::string_view a_what) const;

  std::unique_ptr<sqlite3, Close> m_connection;
};

}  // namespace qorv
