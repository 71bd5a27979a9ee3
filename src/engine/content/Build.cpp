/*
 * Gathers the members, components and children of an object as JSON, which Whole joins into one
 * value for ReadTree. Nothing is checked against the classes until Make or Register, and the
 * builder can be used again afterwards because Whole works on copies.
 */
#include "engine/content/Build.h"

#include "engine/content/Content.h"
#include "engine/content/TreeFile.h"
#include "foundation/types/TypeInfo.h"

namespace qorv {

Build& Build::Member(std::string_view a_name, Json a_value) {
  m_json.Set(a_name, std::move(a_value));
  return *this;
}

Build& Build::With(const TypeInfo& a_class, std::vector<JsonMember> a_fields) {
  a_fields.insert(a_fields.begin(), {"type", a_class.FullName()});
  m_parts.push_back(Json::Object(std::move(a_fields)));
  return *this;
}

Build& Build::Child(const Build& a_child) {
  // The child is copied as it is now; later calls on a_child do not reach this builder.
  m_children.push_back(a_child.Whole());
  return *this;
}

Build& Build::Bind(std::string_view a_event, std::string a_on, std::string a_method, Json a_with) {
  // Needs an earlier With, since back() requires a component in m_parts.
  Json& part = m_parts.back();
  if (!part.Find(a_event)) part.Set(a_event, Json::Array());
  part.Find(a_event)->Add(
      Json::Object({{"on", std::move(a_on)}, {"call", std::move(a_method)}, {"with", std::move(a_with)}}));
  return *this;
}

Json Build::Whole() const {
  Json whole = m_json;
  whole.Set("parts", Json::Array(m_parts));
  whole.Set("children", Json::Array(m_children));
  return whole;
}

Ref<SceneObject> Build::Make() const {
  Ref<SceneObject> tree = ReadTree(Whole(), "");
  Content::Add("", 0, tree);
  return tree;
}

Ref<SceneObject> Build::Register() const {
  Ref<SceneObject> tree = ReadTree(Whole(), "");
  Content::Add(tree->Name(), m_json["id"].AsInt().value_or(0), tree);
  return tree;
}

}  // namespace qorv
