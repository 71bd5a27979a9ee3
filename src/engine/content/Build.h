// Builds a template in code as a file would describe it, for tests and for stand-ins of content that is still to come:
//
//   Ref<SceneObject> hint = Build("Hint").Id(5).Inactive()
//       .With<HintView>({{"m_delay", 0.5}, {"m_title", "#Title/Label"}})
//       .Child(Build("Title").With<Label>({{"text", "?"}}))
//       .Child(Build("Close").With<Button>().Bind("onClick", "#/HintView", "Finish", 1));
//
// What cannot be written as text is set on the finished tree.
#pragma once

#include <string>
#include <vector>

#include "engine/scene/SceneObject.h"
#include "foundation/json/Json.h"

namespace qorv {

class Build {
 public:
  explicit Build(std::string a_name) { Member("name", std::move(a_name)); }

  Build& Id(int32_t a_id) { return Member("id", a_id); }
  Build& Inactive() { return Member("active", false); }
  // Anything else that an object of a file can have: "tag", "layer", "place", "rect".
  Build& Member(std::string_view a_name, Json a_value);
  template <class T>
  Build& With(std::vector<JsonMember> a_fields = {}) {
    return With(T::StaticType(), std::move(a_fields));
  }
  Build& With(const TypeInfo& a_class, std::vector<JsonMember> a_fields);
  Build& Child(const Build& a_child);
  // A call of the component added last.
  Build& Bind(std::string_view a_event, std::string a_on, std::string a_method, Json a_with = nullptr);

  // The template; throws ContentError when something is wrong with it. It stays until the program ends.
  operator Ref<SceneObject>() const { return Make(); }
  Ref<SceneObject> Make() const;
  // Puts it where a file with its id and name would be.
  Ref<SceneObject> Register() const;

 private:
  Json Whole() const;

  Json m_json = Json::Object();
  std::vector<Json> m_parts;
  std::vector<Json> m_children;
};

}  // namespace qorv
