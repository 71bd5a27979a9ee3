#include "engine/storage/FileWithCopy.h"

#include <fstream>
#include <future>
#include <memory>
#include <optional>
#include <utility>

#include "engine/frame/FrameLoop.h"
#include "foundation/files/Files.h"
#include "foundation/logging/Guarded.h"
#include "foundation/threads/Worker.h"

namespace qorv {
namespace {

Worker& Copier() {
  static Worker worker("FileCopies");
  [[maybe_unused]] static const bool registered =
      FrameLoop::Register(FrameLoop::Phase::Closing, &FileWithCopy::WaitForDisk, 1);
  return worker;
}

void UpdateCopy(const std::string& a_path) {
  if (!Files::Exists(a_path)) return;  // deleted meanwhile
  Files::Sync(a_path);
  Files::Replace(FileWithCopy::PathOfCopy(a_path), Files::Read(a_path));
}

bool IsCopied(const std::string& a_path) {
  try {
    return Files::Read(a_path) == Files::Read(FileWithCopy::PathOfCopy(a_path));
  } catch (const FileError&) {
    return false;
  }
}

// Returns nullopt if the file cannot be read or a_check throws.
std::optional<std::string> ReadValid(const std::string& a_path,
                                     const std::function<void(const std::string&)>& a_check) {
  try {
    std::string content = Files::Read(a_path);
    a_check(content);
    return content;
  } catch (const std::exception&) {
    return std::nullopt;
  }
}

}  // namespace

void FileWithCopy::Replace(const std::string& a_path, const std::string& a_bytes) {
  const bool isNew = !Files::Exists(a_path) && !Files::Exists(PathOfCopy(a_path));
  if (isNew) Files::ReplaceUnsynced(PathOfCopy(a_path), a_bytes);
  // The system deletes the old file when it is closed. This can take milliseconds, so the worker does it.
  auto old = std::make_shared<std::ifstream>(a_path);
  // A power failure may destroy an unsynced file, so the old content must be in the copy, unless there is none.
  isNew || IsCopied(a_path) ? Files::ReplaceUnsynced(a_path, a_bytes) : Files::Replace(a_path, a_bytes);
  Copier().Add(
      [path = a_path, old = std::move(old)] { Guarded(nullptr, "copying a saved file", [&] { UpdateCopy(path); }); });
}

std::string FileWithCopy::Read(const std::string& a_path, const std::function<void(const std::string&)>& a_check) {
  if (Files::Exists(a_path) && Files::Exists(PathOfCopy(a_path))) {
    for (const std::string& path : {a_path, PathOfCopy(a_path)}) {
      if (std::optional<std::string> content = ReadValid(path, a_check)) return *std::move(content);
    }
  }
  return Files::Read(a_path);
}

bool FileWithCopy::Delete(const std::string& a_path) {
  WaitForDisk();  // otherwise, the worker might write the copy again
  Files::Delete(PathOfCopy(a_path));
  return Files::Delete(a_path);
}

void FileWithCopy::WaitForDisk() {
  std::promise<void> done;
  Copier().Add([&] { done.set_value(); });
  done.get_future().wait();
}

}  // namespace qorv
