// Turns objects into the bytes of stored records and back: JSON, enciphered and compressed as asked. Readers go by the
// marks that the bytes carry, so any serializer reads what any other has written.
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
  static constexpr std::string_view COMP_SIG = "COMP";  // then the length before compression, then the stream
  static constexpr size_t COMP_HEADER_LEN = 8;
  static LogSubSystem& SubSys;
  static const JsonOptions& JSerializerSettings();

  // Hears of failures while writing; they are logged too.
  using IOFailureReporter =
      std::function<void(const Value& a_object, const std::string& a_reason, const std::exception& a_exception)>;

  explicit PersistSerializer(bool a_compress = false, bool a_encrypt = false)
      : m_enableCompression(a_compress), m_enableEncryption(a_encrypt) {}

  // Throws for a name that is none of a file.
  static std::string GetFullPath(const std::string& a_filename);

  std::optional<std::string> Serialize(const Value& a_obj, const IOFailureReporter& a_onFailed = nullptr) const;
  std::optional<std::string> SerializeToString(const Value& a_obj, const IOFailureReporter& a_onFailed = nullptr) const;
  std::optional<Json> SerializeToJObject(const Value& a_obj, const IOFailureReporter& a_onFailed = nullptr) const;
  bool SerializeToFile(const std::string& a_filename, const Value& a_obj,
                       const IOFailureReporter& a_onFailed = nullptr) const;

  // T's default for whatever cannot be read.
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
  static std::string Unpack(std::string a_data);  // empty when it cannot be deciphered
  static std::optional<std::string> ReadFile(const std::string& a_filename);
  static bool ReadText(const std::string& a_jsonText, const TypeInfo& a_type, void* a_result);
  static bool ReadJson(const Json& a_json, const TypeInfo& a_type, void* a_result);

  bool m_enableCompression;
  bool m_enableEncryption;
};

}  // namespace qorv
