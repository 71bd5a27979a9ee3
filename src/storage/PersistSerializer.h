// Serializes objects as JSON, with optional compression and encryption. Compressed and encrypted data starts with a
// signature, so the Deserialize functions detect the format themselves.
#pragma once

#include <functional>
#include <optional>
#include <string>

#include "foundation/json/JsonRecords.h"
#include "foundation/types/Value.h"

namespace qorv {

class LogSubSystem;

class PersistSerializer {
 public:
  static constexpr std::string_view COMP_SIG = "COMP";  // followed by the uncompressed length and the compressed data
  static constexpr size_t COMP_HEADER_LEN = 8;
  static LogSubSystem& SubSys;
  static const JsonOptions& JSerializerSettings();

  // Called when serializing or writing fails. The error is also logged.
  using IOFailureReporter =
      std::function<void(const Value& a_object, const std::string& a_reason, const std::exception& a_exception)>;

  explicit PersistSerializer(bool a_compress = false, bool a_encrypt = false)
      : m_enableCompression(a_compress), m_enableEncryption(a_encrypt) {}

  // Throws FileError if a_filename contains a path separator or a null character.
  static std::string GetFullPath(const std::string& a_filename);

  std::optional<std::string> Serialize(const Value& a_obj, const IOFailureReporter& a_onFailed = nullptr) const;
  std::optional<std::string> SerializeToString(const Value& a_obj, const IOFailureReporter& a_onFailed = nullptr) const;
  std::optional<Json> SerializeToJObject(const Value& a_obj, const IOFailureReporter& a_onFailed = nullptr) const;
  // If a_waitsForDisk is false, a power failure within the next moments may undo the change.
  bool SerializeToFile(const std::string& a_filename, const Value& a_obj, const IOFailureReporter& a_onFailed = nullptr,
                       bool a_waitsForDisk = true) const;

  // These return a default-constructed T if the data cannot be read.
  template <class T>
  static T Deserialize(std::string a_data) {
    return DeserializeString<T>(Unpack(std::move(a_data)));
  }
  template <class T>
  static T DeserializeString(const std::string& a_jsonText) {
    T result{};
    return ReadText(a_jsonText, TypeOf<T>(), &result) ? result : T{};
  }
  template <class T>
  static T DeserializeJObject(const Json& a_obj) {
    T result{};
    return ReadJson(a_obj, TypeOf<T>(), &result) ? result : T{};
  }
  template <class T>
  static T DeserializeFile(const std::string& a_filename) {
    const std::optional<std::string> bytes = ReadFile(a_filename);
    return bytes ? Deserialize<T>(*bytes) : T{};
  }

 private:
  static std::string Unpack(std::string a_data);  // empty if decryption fails
  static std::optional<std::string> ReadFile(const std::string& a_filename);
  static bool ReadText(const std::string& a_jsonText, const TypeInfo& a_type, void* a_result);
  static bool ReadJson(const Json& a_json, const TypeInfo& a_type, void* a_result);

  bool m_enableCompression;
  bool m_enableEncryption;
};

}  // namespace qorv
