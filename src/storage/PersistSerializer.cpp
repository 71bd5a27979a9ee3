#include "storage/PersistSerializer.h"

#include "engine/storage/FileWithCopy.h"
#include "foundation/files/Deflate.h"
#include "foundation/files/Endian.h"
#include "foundation/files/Files.h"
#include "foundation/logging/Log.h"
#include "foundation/text/Fill.h"
#include "foundation/types/TypeInfo.h"
#include "platform/device/OS.h"
#include "storage/SecureFile.h"

namespace qorv {

LogSubSystem& PersistSerializer::SubSys = LogSubSystem::Create("PersistSerializer", LogLevel::All);

const JsonOptions& PersistSerializer::JSerializerSettings() {
  static const JsonOptions settings{.tags = JsonTypeTags::WhereNeeded, .leaveOutLoops = true};
  return settings;
}

std::string PersistSerializer::GetFullPath(const std::string& a_filename) {
  if (a_filename.find_first_of(std::string_view("/\\\0", 3)) != std::string::npos) {
    throw FileError(FileError::Refused, "Not a valid record name: " + a_filename);
  }
  return OS::GetStableFilesDirectory() + "/" + a_filename + ".json";
}

// --- Writing ---

template <class Work>
static auto Try(const Value& a_obj, const PersistSerializer::IOFailureReporter& a_onFailed, const char* a_message,
                const std::string& a_file, Work a_work) -> decltype(a_work()) {
  try {
    return a_work();
  } catch (const std::exception& error) {
    const std::string name = a_obj.Type().Name();
    const char* kind = dynamic_cast<const FileError*>(&error) ? "FileError" : "Error";
    const std::string reason =
        a_file.empty() ? Fill(a_message, name, kind, error.what()) : Fill(a_message, name, a_file, kind, error.what());
    log::Final(PersistSerializer::SubSys.Error() + reason);
    if (a_onFailed) a_onFailed(a_obj, reason, error);
    return {};
  }
}

static Json Write(const Value& a_obj) {
  if (!a_obj.IsObject())
    return JsonRecords::Write(a_obj.Type(), a_obj.Data(), PersistSerializer::JSerializerSettings());
  return JsonRecords::WriteObject(*a_obj.GetObject(), PersistSerializer::JSerializerSettings());
}

std::optional<std::string> PersistSerializer::SerializeToString(const Value& a_obj,
                                                                const IOFailureReporter& a_onFailed) const {
  const JsonLayout layout = m_enableCompression || m_enableEncryption ? JsonLayout::Compact : JsonLayout::Indented;
  return Try(a_obj, a_onFailed, "Failed to serialize type {0} to json: {1}: {2}", "",
             [&] { return std::optional(Write(a_obj).ToText(layout)); });
}
std::optional<Json> PersistSerializer::SerializeToJObject(const Value& a_obj,
                                                          const IOFailureReporter& a_onFailed) const {
  return Try(a_obj, a_onFailed, "Failed to serialize type {0} from json: {1}: {2}", "",
             [&] { return std::optional(Write(a_obj)); });
}

std::optional<std::string> PersistSerializer::Serialize(const Value& a_obj, const IOFailureReporter& a_onFailed) const {
  if (a_obj.IsNone()) return std::nullopt;
  std::optional<std::string> bytes = SerializeToString(a_obj, a_onFailed);
  if (bytes && m_enableEncryption) bytes = SecureFile::Encode(*bytes);
  if (!bytes || !m_enableCompression) return bytes;
  const uint32_t length = Endian::Swap(true, static_cast<uint32_t>(bytes->size()));
  return std::string(COMP_SIG) + std::string(reinterpret_cast<const char*>(&length), sizeof length) +
         Deflate::Compress(*bytes);
}

bool PersistSerializer::SerializeToFile(const std::string& a_filename, const Value& a_obj,
                                        const IOFailureReporter& a_onFailed, bool a_waitsForDisk) const {
  const std::optional<std::string> bytes = Serialize(a_obj, a_onFailed);
  if (!bytes) return false;
  return Try(a_obj, a_onFailed, "Failed to write serialized {0} data to the file {1}: {2}: {3}", a_filename, [&] {
    const std::string path = GetFullPath(a_filename);
    a_waitsForDisk ? Files::Replace(path, *bytes) : FileWithCopy::Replace(path, *bytes);
    return true;
  });
}

// --- Reading ---

std::string PersistSerializer::Unpack(std::string a_data) {
  if (a_data.size() >= COMP_HEADER_LEN && a_data.starts_with(COMP_SIG)) {
    int32_t length = 0;
    a_data.copy(reinterpret_cast<char*>(&length), sizeof length, COMP_SIG.size());
    std::optional<std::string> plain =
        Deflate::Decompress(std::string_view(a_data).substr(COMP_HEADER_LEN), Endian::Swap(true, length));
    if (plain) a_data = std::move(*plain);
  }
  return SecureFile::Decode(std::move(a_data)).value_or("");
}

std::optional<std::string> PersistSerializer::ReadFile(const std::string& a_filename) {
  try {
    return FileWithCopy::Read(GetFullPath(a_filename), [](const std::string& a_data) { Json::Parse(Unpack(a_data)); });
  } catch (const FileError&) {
    return std::nullopt;
  }
}

bool PersistSerializer::ReadText(const std::string& a_jsonText, const TypeInfo& a_type, void* a_result) {
  if (a_jsonText.empty()) return false;
  try {
    JsonRecords::Read(Json::Parse(a_jsonText), a_type, a_result, JSerializerSettings());
    return true;
  } catch (const std::exception& error) {
    const TypeInfo& named = a_type.Kind() == TypeKind::Reference ? a_type.Element() : a_type;
    log::Final(SubSys.Error() + "Failed to convert json text to type " + named.Name() + ": " + error.what());
    return false;
  }
}

bool PersistSerializer::ReadJson(const Json& a_json, const TypeInfo& a_type, void* a_result) {
  try {
    JsonRecords::Read(a_json, a_type, a_result, JSerializerSettings());
    return true;
  } catch (const std::exception&) {
    return false;
  }
}

}  // namespace qorv
