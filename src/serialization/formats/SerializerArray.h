// Stores objects as an array of text lines. This is the format of authored lists inside content, which are decoded at
// their first use.
//
// Every value is a run of lines: the number of lines in the run, the kind (CacheType), and the data. A reader skips
// unknown data by means of the number. The first run follows a line with the version:
//
//   V1 / 8 / 201 / class LMEntry / 1 / ap / 3 / 203 / text
#pragma once

#include <string>
#include <vector>

#include "serialization/formats/Serializer.h"

namespace qorv {

class PropertyList;

class SerializerArray : public Serializer {
 public:
  using Lines = std::vector<std::string>;
  static constexpr const char* CURRENT_VERSION = "V1";
  inline static const Lines EMPTY_CACHE_LIST;
  static LogSubSystem& SubSys;

  enum class CacheType {
    Null = 0,
    Class = 201,
    String = 203,
    Template = 204,
    Transform = 205,
    Array = 206,
    List = 207
  };

  // The lines to read and the current position.
  class CacheFeed {
   public:
    explicit CacheFeed(const Lines& a_data) : Data(a_data) {}

    // Returns the next line of the run that begins at a_start and has a_length lines, or an empty text after its end.
    std::string_view Pop(int a_start, int a_length);
    int PopInt();  // returns 0 at the end, and if the line is not a number
    std::string_view Peek(int a_ahead) const;
    int Left() const { return static_cast<int>(Data.size()) - At; }

    const Lines& Data;
    int At = 0;
  };

  // The type and fields of a class. Looked up once per name and cached.
  struct ClassInfo {
    const TypeInfo* ClassType = nullptr;  // null if the class is unknown
    const PropertyList* Properties = nullptr;

    static const ClassInfo& FindOrCreate(std::string_view a_className);
  };

  // The file format: the class name of the root object, then the lines, each with "\r\n". Throws SerializerError if a
  // text contains a line break.
  std::string GetData() const override;
  void SetData(std::string a_data) override;
  void Save(const Value& a_object) override;
  Value Load() override;

  const Lines& GetDataArray() const { return m_dataArray; }
  void SetDataArray(Lines a_lines, const TypeInfo& a_type);

  // Does not change a_lines if the object is empty.
  static void Save(const Value& a_object, Lines& a_lines);
  // a_type is the declared type of the root. If the root is a SerializedList, a_listType is the type of its items.
  static Value Instantiate(SceneObject* a_owner, const TypeInfo& a_type, const TypeInfo* a_listType,
                           const Lines& a_lines);

 private:
  class Writer;
  class Reader;

  Lines m_dataArray;
  const TypeInfo* m_type = nullptr;
};

}  // namespace qorv
