#include "foundation/files/Database.h"

#include <sqlite3.h>
#include <unistd.h>

#include <cerrno>

#include "foundation/files/Files.h"
#include "foundation/text/Letters.h"

namespace qorv {
namespace {

constexpr int c_busyMilliseconds = 500;

struct Finish {
  void operator()(sqlite3_stmt* a_statement) const { sqlite3_finalize(a_statement); }
};
using Statement = std::unique_ptr<sqlite3_stmt, Finish>;

int Bind(sqlite3_stmt* a_statement, int a_place, const DatabaseValue& a_value) {
  if (auto whole = std::get_if<int64_t>(&a_value)) return sqlite3_bind_int64(a_statement, a_place, *whole);
  if (auto text = std::get_if<std::string>(&a_value))
    return sqlite3_bind_text64(a_statement, a_place, text->data(), text->size(), SQLITE_STATIC, SQLITE_UTF8);
  return sqlite3_bind_null(a_statement, a_place);
}

DatabaseValue ReadColumn(sqlite3_stmt* a_statement, int a_column) {
  int type = sqlite3_column_type(a_statement, a_column);
  if (type == SQLITE_NULL) return {};
  if (type == SQLITE_INTEGER) return int64_t{sqlite3_column_int64(a_statement, a_column)};
  auto text = reinterpret_cast<const char*>(sqlite3_column_text(a_statement, a_column));
  return std::string(text ? text : "", static_cast<size_t>(sqlite3_column_bytes(a_statement, a_column)));
}

// Replaces files that belong to another user, for example after a restored backup, by writable copies. Otherwise the
// database could be opened, but every change would fail.
void MakeWritable(const std::string& a_path) {
  for (const char* part : {"", "-journal", "-wal", "-shm"}) {
    const std::string path = a_path + part;
    if (::access(path.c_str(), W_OK) == 0 || errno != EACCES) continue;
    try {
      Files::Replace(path, Files::Read(path));
    } catch (const FileError&) {
      return;  // IsReadOnly returns true
    }
  }
}

}  // namespace

const DatabaseValue& DatabaseRow::At(std::string_view a_column) const {
  for (size_t i = 0; i < m_columns->size(); ++i)
    if (EqualsIgnoreCase((*m_columns)[i], a_column)) return m_values[i];
  throw DatabaseError(DatabaseError::Other, "The result has no column \"" + std::string(a_column) + "\".");
}

bool DatabaseRow::IsNull(std::string_view a_column) const {
  return At(a_column).index() == 0;
}

int64_t DatabaseRow::Integer(std::string_view a_column) const {
  const DatabaseValue& value = At(a_column);
  if (auto whole = std::get_if<int64_t>(&value)) return *whole;
  if (value.index() == 0) return 0;
  throw DatabaseError(DatabaseError::Other,
                      "The column \"" + std::string(a_column) + "\" does not contain an integer.");
}

std::string DatabaseRow::Text(std::string_view a_column) const {
  const DatabaseValue& value = At(a_column);
  if (auto text = std::get_if<std::string>(&value)) return *text;
  if (auto whole = std::get_if<int64_t>(&value)) return std::to_string(*whole);
  return "";
}

Database::Database(const std::string& a_path) {
  MakeWritable(a_path);
  sqlite3* connection = nullptr;
  int result = sqlite3_open_v2(a_path.c_str(), &connection,
                               SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE | SQLITE_OPEN_FULLMUTEX, nullptr);
  m_connection.reset(connection);
  if (result != SQLITE_OK) Throw("The database could not be opened");
  sqlite3_busy_timeout(connection, c_busyMilliseconds);
}

Database Database::InMemory() {
  return Database(":memory:");
}

Database::~Database() = default;
Database::Database(Database&&) noexcept = default;
Database& Database::operator=(Database&&) noexcept = default;

void Database::Close::operator()(sqlite3* a_connection) const {
  sqlite3_close_v2(a_connection);
}

std::vector<DatabaseRow> Database::Run(Sql a_sql, std::span<const DatabaseValue> a_values) {
  sqlite3_stmt* prepared = nullptr;
  const char* rest = "";
  if (sqlite3_prepare_v2(m_connection.get(), a_sql.text, -1, &prepared, &rest) != SQLITE_OK) Throw(a_sql.text);
  Statement statement(prepared);
  if (!prepared || !IsWhiteSpace(std::string_view(rest)) ||
      sqlite3_bind_parameter_count(prepared) != static_cast<int>(a_values.size()))
    throw DatabaseError(DatabaseError::Other,
                        "Expected a single statement and one value per parameter: " + std::string(a_sql.text));
  for (size_t i = 0; i < a_values.size(); ++i)
    if (Bind(prepared, static_cast<int>(i) + 1, a_values[i]) != SQLITE_OK) Throw(a_sql.text);

  std::vector<DatabaseRow> rows;
  auto columns = std::make_shared<std::vector<std::string>>();
  for (int i = 0; i < sqlite3_column_count(prepared); ++i) columns->push_back(sqlite3_column_name(prepared, i));
  int result;
  while ((result = sqlite3_step(prepared)) == SQLITE_ROW) {
    DatabaseRow& row = rows.emplace_back();
    row.m_columns = columns;
    for (int i = 0; i < static_cast<int>(columns->size()); ++i) row.m_values.push_back(ReadColumn(prepared, i));
  }
  if (result != SQLITE_DONE) Throw(a_sql.text);
  return rows;
}

void Database::Throw(std::string_view a_what) const {
  int code = m_connection ? sqlite3_errcode(m_connection.get()) & 0xFF : SQLITE_NOMEM;
  DatabaseError::Kind kind = code == SQLITE_BUSY || code == SQLITE_LOCKED      ? DatabaseError::Busy
                             : code == SQLITE_FULL                             ? DatabaseError::Full
                             : code == SQLITE_CORRUPT || code == SQLITE_NOTADB ? DatabaseError::Damaged
                                                                               : DatabaseError::Other;
  throw DatabaseError(
      kind, std::string(a_what) + ": " + (m_connection ? sqlite3_errmsg(m_connection.get()) : sqlite3_errstr(code)));
}

bool Database::IsReadOnly() const {
  return sqlite3_db_readonly(m_connection.get(), "main") == 1;
}

int64_t Database::LastInsertId() const {
  return sqlite3_last_insert_rowid(m_connection.get());
}

Database::Transaction::Transaction(Database& a_database) : m_database(a_database) {
  m_database.Execute("begin immediate");
}

Database::Transaction::~Transaction() {
  if (!m_isOpen) return;
  try {
    m_database.Execute("rollback");
  } catch (const DatabaseError&) {
    // The statement that failed before has already rolled the transaction back.
  }
}

void Database::Transaction::Commit() {
  m_database.Execute("commit");
  m_isOpen = false;
}

}  // namespace qorv
