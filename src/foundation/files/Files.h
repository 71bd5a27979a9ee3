// Reads, writes and lists whole files. Failures throw FileError. Thread-safe. Folders.h has the folders in which files
// belong.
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
    Missing,      // the file or folder does not exist
    Refused,      // no permission, a folder instead of a file, or a name that leads out of its folder
  };

  FileError(Kind a_kind, const std::string& a_message) : std::runtime_error(a_message), kind(a_kind) {}
  // True for missing files as well.
  bool IsInputOutput() const { return kind != Refused; }

  Kind kind;
};

class Files {
 public:
  static std::string Read(const std::string& a_path);
  // The lines of the file without line ends and byte-order mark.
  static std::vector<std::string> ReadLines(const std::string& a_path);

  // Writes a temporary file, syncs it and renames it: even after a crash, readers find either the old content or the
  // new.
  static void Replace(const std::string& a_path, std::string_view a_bytes);
  // The same without syncing: a power failure may leave an empty or damaged file. FileWithCopy uses it.
  static void ReplaceUnsynced(const std::string& a_path, std::string_view a_bytes);
  static void Sync(const std::string& a_path);
  static void Append(const std::string& a_path, std::string_view a_bytes);

  static bool Exists(const std::string& a_path);  // true for files and folders
  static int64_t Size(const std::string& a_path);
  static DateTime LastModified(const std::string& a_path);  // in UTC
  static void SetLastModified(const std::string& a_path, const DateTime& a_moment);
  // Returns false if there was no such file.
  static bool Delete(const std::string& a_path);

  // The sorted names of the files and folders in a folder.
  static std::vector<std::string> List(const std::string& a_folder);
  static void MakeFolders(const std::string& a_folder);
  static void DeleteFolder(const std::string& a_folder);  // with everything in it
  static int64_t FreeBytes(const std::string& a_folder);

  // The path of a file whose name came from outside (content, server, console command). Throws FileError if the name is
  // absolute or leads out of the folder.
  static std::string Join(const std::string& a_folder, std::string_view a_name);
};

}  // namespace qorv
