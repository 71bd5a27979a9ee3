// Objects as an array of text lines: the form in which authored lists are kept inside content and decoded on first use.
//
// Every value is a run of lines: the number of its lines, its kind, then its body. A reader steps over what it cannot
// use by the first line of the run. The root run follows a version line:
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

  // The place of a reader among the lines.
  class CacheFeed {
   public:
    explicit CacheFeed(const Lines& a_data) : Data(a_data) {}

    // The next line of the run that begins at a_start and has a_length lines; empty behind its end.
    std::string_view Pop(int a_start, int a_length);
    int PopInt();  // 0 when the line is no number, and at the end
    std::string_view Peek(int a_ahead) const;
    int Left() const { return static_cast<int>(Data.size()) - At; }

    const Lines& Data;
    int At = 0;
  };

  // What reading needs to know of a class, found once for each name.
  struct ClassInfo {
    const TypeInfo* ClassType = nullptr;  // none: no such class
    const PropertyList* Properties = nullptr;

    static const ClassInfo& FindOrCreate(std::string_view a_className);
  };

  // The byte form: the name of the root's class and the lines, each with "\r\n". A text that itself has a line break
  // cannot be kept that way and throws.
  std::string GetData() const override;
  void SetData(std::string a_data) override;
  void Save(const Value& a_object) override;
  Value Load() override;

  const Lines& GetDataArray() const { return m_dataArray; }
  void SetDataArray(Lines a_lines, const TypeInfo& a_type);

  // Leaves the lines alone for none.
  static void Save(const Value& a_object, Lines& a_lines);
  // The root was declared as a_type. a_listType is for a root that is a SerializedList: the class of its items.
  static Value Instantiate(SceneObject* a_owner, const TypeInfo& a_type, const TypeInfo* a_listType,
                           const Lines& a_lines);

 private:
  class Writer;
  class Reader;

  Lines m_dataArray;
  const TypeInfo* m_type = nullptr;
};

}  // namespace qorv
