#include "serialization/json/JsonCache.h"

#include <filesystem>

#include "engine/storage/FileWithCopy.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "foundation/logging/Log.h"

namespace qorv {

static LogSubSystem& SubSys() {
  static LogSubSystem& channel = LogSubSystem::Create("JsonCache", LogLevel::All);
  return channel;
}

// Logs the error and returns false. An exception would abort the login or purchase that reads or saves the record.
static bool Refused(const FileError& a_error) {
  log::Final(SubSys().Error() + a_error.what());
  return false;
}

std::string JsonCacheFiles::Path(const std::string& a_prefix, const std::string& a_CID) {
  return Folders::Files() + "/" + a_prefix + a_CID + ".json";
}

bool JsonCacheFiles::IsFileName(const std::string& a_CID) {
  return a_CID.find_first_of(std::string_view("/\\\0", 3)) == a_CID.npos;
}

std::optional<std::string> JsonCacheFiles::Read(const std::string& a_path) {
  if (!Files::Exists(a_path)) return std::nullopt;
  try {
    return FileWithCopy::Read(a_path, [](const std::string& a_text) { Json::Parse(a_text); });
  } catch (const FileError& error) {
    Refused(error);
    std::error_code failed;
    std::filesystem::rename(a_path, a_path + ".unreadable", failed);  // the next save would replace it
    return std::nullopt;
  }
}

bool JsonCacheFiles::Replace(const std::string& a_path, const std::string& a_text, bool a_waitsForDisk) {
  try {
    a_waitsForDisk ? Files::Replace(a_path, a_text) : FileWithCopy::Replace(a_path, a_text);
  } catch (const FileError& error) {
    return Refused(error);
  }
  return true;
}

bool JsonCacheFiles::Delete(const std::string& a_path) {
  try {
    return FileWithCopy::Delete(a_path);
  } catch (const FileError& error) {
    return Refused(error);
  }
}

}  // namespace qorv
