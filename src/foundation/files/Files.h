// Whole files as texts of bytes, and the folders they lie in. What cannot be done throws FileError. Usable from any
// thread. Where files belong is in Folders.h.
#pragma once

#include <cstdint>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace qorv {

class DateTime;

struct FileError : std::runtime_error {
  enum Kind {
    InputOutput,  // the disk is full or broken
    Missing,      // no such file or folder
    Refused,      // not allowed: rights, a folder in place of a file, a name that leaves its folder
  };

  FileError(Kind a_kind, const std::string& a_message) : std::runtime_error(a_message), kind(a_kind) {}
  // A missing file counts as an input/output error too, a refusal does not.
  bool IsInputOutput() const { return kind != Refused; }

  Kind kind;
};

class Files {
 public:
  static std::string Read(const std::string& a_path);
  // The text's lines without their ends and without a byte-order mark.
  static std::vector<std::string> ReadLines(const std::string& a_path);

  // Writes beside the file, syncs and renames: whatever happens, a reader finds the old content or the new.
  static void Replace(const std::string& a_path, std::string_view a_bytes);
  static void Append(const std::string& a_path, std::string_view a_bytes);

  static bool Exists(const std::string& a_path);  // a file or a folder
  static int64_t Size(const std::string& a_path);
  static DateTime Changed(const std::string& a_path);  // in UTC
  static void SetChanged(const std::string& a_path, const DateTime& a_moment);
  // False when there was none.
  static bool Delete(const std::string& a_path);

  // The names in a folder, sorted.
  static std::vector<std::string> List(const std::string& a_folder);
  static void MakeFolders(const std::string& a_folder);
  static void DeleteFolder(const std::string& a_folder);  // with all it holds
  static int64_t FreeBytes(const std::string& a_folder);

  // The path of a name that came from outside (content, server, command). An absolute name, or one that leads out of
  // the folder, is refused.
  static std::string Join(const std::string& a_folder, std::string_view a_name);
};

}  // namespace qorv
