// Stores small records per account that are not part of the player's data: one JSON file each, read at most once per
// program run. T is a record, a list or a map. Main thread only.
#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>

#include "foundation/json/JsonRecords.h"

namespace qorv {

// The parts of JsonCache that do not depend on T.
struct JsonCacheFiles {
  static std::string Path(const std::string& a_prefix, const std::string& a_CID);
  // False for an id that would lead to another folder. Such ids have no records.
  static bool IsFileName(const std::string& a_CID);
  // Returns nullopt if the file is missing. An unreadable file is renamed and treated as missing.
  static std::optional<std::string> Read(const std::string& a_path);
  static bool Replace(const std::string& a_path, const std::string& a_text, bool a_waitsForDisk);
  static bool Delete(const std::string& a_path);
};

template <class T>
class JsonCache {
 public:
  using Record = std::shared_ptr<T>;

  static std::string FileFromCID(const std::string& a_prefix, const std::string& a_CID) {
    return JsonCacheFiles::Path(a_prefix, a_CID);
  }

  // Returns the record from memory, else from its file, or null if there is none. After changing the record, call
  // SaveToStorage.
  static Record GetFromCID(const std::string& a_prefix, const std::string& a_CID) {
    auto known = Records().find(a_prefix + a_CID);
    return known != Records().end() ? known->second : LoadFromStorage(a_prefix, a_CID);
  }

  // If the file is invalid, returns an empty record and keeps it in memory.
  static Record LoadFromStorage(const std::string& a_prefix, const std::string& a_CID) {
    if (!JsonCacheFiles::IsFileName(a_CID)) return nullptr;
    const std::optional<std::string> text = JsonCacheFiles::Read(FileFromCID(a_prefix, a_CID));
    if (!text) return nullptr;
    auto record = std::make_shared<T>();
    try {
      JsonRecords::Read(Json::Parse(*text), TypeOf<T>(), record.get(), {});
    } catch (const std::exception&) {
      record = std::make_shared<T>();
    }
    return Records()[a_prefix + a_CID] = record;
  }

  // If a_waitsForDisk is false, a power failure within the next moments may undo the change.
  static bool SaveToStorage(const Record& a_object, const std::string& a_prefix, const std::string& a_CID,
                            bool a_waitsForDisk = true) {
    if (!JsonCacheFiles::IsFileName(a_CID)) return false;
    const std::string text = a_object ? ToJson(*a_object).ToText() : "null";
    if (!JsonCacheFiles::Replace(FileFromCID(a_prefix, a_CID), text, a_waitsForDisk)) return false;
    Records()[a_prefix + a_CID] = a_object;
    return true;
  }

  static bool Delete(const std::string& a_prefix, const std::string& a_CID) {
    Records().erase(a_prefix + a_CID);
    return JsonCacheFiles::IsFileName(a_CID) && JsonCacheFiles::Delete(FileFromCID(a_prefix, a_CID));
  }

 private:
  static std::map<std::string, Record>& Records() {
    static std::map<std::string, Record> records;
    return records;
  }
};

}  // namespace qorv
