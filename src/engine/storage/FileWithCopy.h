// Saves small files while the game runs, without waiting for the disk. A killed process loses nothing. A power failure
// may damage the file, but not the copy beside it, which has the content before the last change or a newer one. Only a
// new file can be lost with its copy, until the worker thread has synced both.
#pragma once

#include <functional>
#include <string>

namespace qorv {

class FileWithCopy {
 public:
  // Throws FileError if the file cannot be written. A worker thread then syncs it and updates the copy. If the copy of
  // the last change is not complete yet or has failed, this call waits for the disk like Files::Replace.
  static void Replace(const std::string& a_path, const std::string& a_bytes);
  // Returns the content of the copy if the file cannot be read or a_check throws for its content, but not for that of
  // the copy. Throws FileError if the file is missing, or if neither of them can be read.
  static std::string Read(const std::string& a_path, const std::function<void(const std::string&)>& a_check);
  // Waits for the disk. Returns false if there was no such file.
  static bool Delete(const std::string& a_path);

  static std::string PathOfCopy(const std::string& a_path) { return a_path + ".copy"; }
  // Returns when all files are synced and copied. Called when the program quits.
  static void WaitForDisk();
};

}  // namespace qorv
