// Builds a template in code with the members that a `.tree` file would have. Used by tests and benchmarks:
//
//   Ref<SceneObject> hint = Build("Hint").Id(5).Inactive()
//       .With<HintView>({{"m_delay", 0.5}, {"m_title", "#Title/Label"}})
//       .Child(Build("Title").With<Label>({{"text", "?"}}))
//       .Child(Build("Close").With<Button>().Bind("onClick", "#/HintView", "Finish", 1));
//
// Values that cannot be written as JSON have to be set on the finished tree.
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
  // Sets any other member that an object in a `.tree` file can have: "tag", "layer", "place", "rect".
  Build& Member(std::string_view a_name, Json a_value);
  template <class T>
  Build& With(std::vector<JsonMember> a_fields = {}) {
    return With(T::StaticType(), std::move(a_fields));
  }
  Build& With(const TypeInfo& a_class, std::vector<JsonMember> a_fields);
  Build& Child(const Build& a_child);
  // Adds a call to an event of the component that was added last.
  Build& Bind(std::string_view a_event, std::string a_on, std::string a_method, Json a_with = nullptr);

  // Creates the template, which is kept until the program ends. Throws ContentError if it is invalid.
  operator Ref<SceneObject>() const { return Make(); }
  Ref<SceneObject> Make() const;
  // Creates the template and makes it available to Content by its name and id, like a file.
  Ref<SceneObject> Register() const;

 private:
  Json Whole() const;

  Json m_json = Json::Object();
  std::vector<Json> m_parts;
  std::vector<Json> m_children;
};

}  // namespace qorv
