/*
 * Builds trees of scene objects from parsed Json. ReadTree and ReadSceneFile create a top object
 * and hand it to a TreeReader, whose Make step creates the objects below it and applies simple
 * members such as tag and place at once. Component fields and "set" entries are only collected, as
 * pointers into the Json, so the Json must outlive the reader. Fill then applies the "set" entries
 * first and the component fields after them. If either step throws, the top object is destroyed
 * and the exception goes on to the caller.
 */
#include "engine/content/TreeFile.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/content/AssetTable.h"
#include "engine/content/Clone.h"
#include "engine/content/Content.h"
#include "engine/content/ContentReader.h"
#include "engine/content/FileForm.h"
#include "engine/content/TemplateObject.h"
#include "engine/content/TreePath.h"
#include "engine/content/ValueFile.h"
#include "engine/screen/Layers.h"
#include "engine/screen/ScreenRect.h"
#include "foundation/json/Json.h"
#include "foundation/types/TypeInfo.h"

namespace qorv {

namespace {

// Reads a tree in two steps: creates all objects and components, then fills the fields, which may refer to any of them.
class TreeReader {
 public:
  explicit TreeReader(SceneObject& a_top) : m_top(a_top), m_reader(&a_top) {}

  void Make(const Json& a_json, SceneObject& a_object);
  SceneObject& MakeChild(const Json& a_json, SceneObject& a_parent);
  void Fill();

 private:
  struct Part {
    Component* component;
    const Json* json;
  };
  struct Setting {
    SceneObject* object;
    const JsonMember* member;
  };

  void ReadMember(const std::string& a_name, const Json& a_value, SceneObject& a_object);
  void ReadPlace(const Json& a_json, SceneObject& a_object);
  void ReadRect(const Json& a_json, ScreenRect& a_rect);
  void MakeChildren(const Json& a_children, SceneObject& a_object);
  template <class T>
  T Get(const Json& a_json) {
    T value{};
    m_reader.Read(a_json, TypeOf<T>(), &value);
    return value;
  }

  SceneObject& m_top;
  ContentReader m_reader;
  std::vector<Part> m_parts;
  std::vector<Setting> m_settings;
};

std::span<const Json> ItemsOf(const Json& a_json) {
  if (!a_json.IsArray()) throw ContentError("expected a list");
  return a_json.Items();
}
std::span<const JsonMember> MembersOf(const Json& a_json) {
  if (!a_json.IsObject()) throw ContentError("expected an object");
  return a_json.Members();
}

// Like AtPlace. Builds the object's path only for an error, since that is slow for objects with many siblings.
template <class Call>
void AtObject(const SceneObject& a_object, std::string_view a_rest, std::string_view a_name, Call&& a_call) {
  try {
    a_call();
  } catch (const std::exception& error) {
    ThrowAt(TreePath::Of(a_object).append(a_rest).append(a_name), error);
  }
}

// Accepts only text that starts with '@', so "@Common/CloseButton" looks up "Common/CloseButton".
// Other values and unknown trees give the same error. A tree that is still loading is refused,
// because it is being read further up and its copy would be unfinished.
const SceneObject& FindUsed(const Json& a_reference) {
  const std::string text = a_reference.IsText() ? a_reference.AsText().value_or("") : "";
  const Ref<SceneObject> used =
      text.starts_with('@') ? As<SceneObject>(Content::Resolve(SceneObject::StaticType(), text.substr(1))) : nullptr;
  if (!used) throw ContentError(fmt::format("there is no tree {}", a_reference.ToText()));
  if (AssetTable::IsLoading(*used)) throw ContentError(text + " contains itself");
  return *used;
}

const Json& FindStyle(const Json& a_reference) {
  const std::string text = a_reference.AsText().value_or("");
  const Ref<ValueFile> file =
      text.starts_with('@') ? As<ValueFile>(Content::Resolve(ValueFile::StaticType(), text.substr(1))) : nullptr;
  const Json* fields = file ? file->value.Get<Json>() : nullptr;
  if (!fields) throw ContentError(fmt::format("there is no style {}", a_reference.ToText()));
  return *fields;
}

void TreeReader::Make(const Json& a_json, SceneObject& a_object) {
  const size_t firstPart = m_parts.size();
  for (const auto& [name, value] : MembersOf(a_json)) {
    AtObject(a_object, ".", name, [&, &name = name, &value = value] { ReadMember(name, value, a_object); });
  }
  // The object's components are created before its children, because the children's files may refer back to them, but
  // they are filled after those of the children.
  const auto endOfParts = static_cast<ptrdiff_t>(m_parts.size());
  if (const Json* children = a_json.Find("children")) MakeChildren(*children, a_object);
  // Example: if the object adds parts A and B and its children add C and D, the range A B C D
  // becomes C D A B. Parts before firstPart belong to objects read earlier and stay in place.
  std::rotate(m_parts.begin() + static_cast<ptrdiff_t>(firstPart), m_parts.begin() + endOfParts, m_parts.end());
}

void TreeReader::MakeChildren(const Json& a_children, SceneObject& a_object) {
  if (!a_children.IsObject()) {
    for (const Json& child : ItemsOf(a_children)) MakeChild(child, a_object);
    return;
  }
  for (const auto& [path, children] : a_children.Members()) {
    SceneObject* inner = nullptr;
    AtObject(a_object, ".children.", path, [&, &path = path] {
      // The path starts at a_object, not at the root of the file's tree. It is looked up just
      // before its children are made, so it can also name an object added under an earlier path.
      inner = static_cast<SceneObject*>(TreePath::Find(a_object, path, SceneObject::StaticType()));
      if (!inner) throw ContentError("there is no such object");
    });
    for (const Json& child : ItemsOf(children)) MakeChild(child, *inner);
  }
}

SceneObject& TreeReader::MakeChild(const Json& a_json, SceneObject& a_parent) {
  SceneObject* child = nullptr;
  if (const Json* reference = a_json.Find("use")) {
    AtObject(a_parent, "", "", [&] {
      const SceneObject& used = FindUsed(*reference);
      child = SceneObject::Clone(used, &a_parent);
      child->SetName(used.Name());
    });
  } else {
    child = SceneObject::New("", &a_parent);
  }
  // The name is set before Make() because Make() ignores this member and its error messages
  // contain the object's path.
  if (const Json* name = a_json.Find("name")) child->SetName(Get<std::string>(*name));
  Make(a_json, *child);
  return *child;
}

void TreeReader::ReadMember(const std::string& a_name, const Json& a_value, SceneObject& a_object) {
  if (a_name == "active") {
    a_object.SetActive(Get<bool>(a_value));
  } else if (a_name == "tag") {
    const std::string tag = Get<std::string>(a_value);
    if (std::ranges::find(Layers::Tags(), tag) == Layers::Tags().end()) throw ContentError("there is no tag " + tag);
    a_object.SetTag(tag);
  } else if (a_name == "layer") {
    const int layer = Layers::Find(Get<std::string>(a_value));
    if (layer < 0) throw ContentError("there is no layer " + a_value.ToText());
    a_object.SetLayer(layer);
  } else if (a_name == "place") {
    ReadPlace(a_value, a_object);
  } else if (a_name == "rect") {
    ReadRect(a_value, a_object.MakeRect());
  } else if (a_name == "id") {
    // The number is wrapped as a field so that the usual reader fills m_tid. A copy may already
    // have a TemplateID from its source, which is then reused.
    m_reader.ReadFields(Json::Object({{"m_tid", a_value}}), *a_object.GetOrAdd<TemplateID>());
  } else if (a_name == "parts") {
    const std::span<const Json> parts = ItemsOf(a_value);
    for (size_t i = 0; i < parts.size(); ++i) {
      AtPlace(i, [&] {
        // The component is created now, so that references to it can be resolved, but its Json is
        // only remembered for Fill().
        m_parts.push_back({a_object.Add(FindClass(parts[i]["type"], Component::StaticType())), &parts[i]});
      });
    }
  } else if (a_name == "set") {
    // A parent's entries come before those of its children, so if both set the same field, the
    // child's value is applied last.
    for (const JsonMember& member : MembersOf(a_value)) m_settings.push_back({&a_object, &member});
  } else if (a_name != "name" && a_name != "use" && a_name != "children") {
    throw ContentError("a scene object has no such member");
  }
}

void TreeReader::ReadPlace(const Json& a_json, SceneObject& a_object) {
  for (const auto& [name, value] : MembersOf(a_json)) {
    if (name == "at") {
      a_object.SetLocalPosition(Get<Vector3>(value));
    } else if (name == "turn") {
      a_object.SetLocalAngles(Get<Vector3>(value));
    } else if (name == "scale") {
      a_object.SetLocalScale(value.IsArray() ? Get<Vector3>(value) : Vector3::One * Get<float>(value));
    } else {
      throw ContentError("a place has no " + name);
    }
  }
}

void TreeReader::ReadRect(const Json& a_json, ScreenRect& a_rect) {
  for (const auto& [name, value] : MembersOf(a_json)) {
    if (name == "anchors") {
      const bool isPoint = value.IsArray() && value.Items().size() == 2;
      const Vector4 anchors = Get<Vector4>(value);
      const Vector2 low(anchors.x, anchors.y);
      // [0.5, 1] puts both corners at (0.5, 1), while [0, 0, 1, 1] gives (0, 0) and (1, 1).
      a_rect.SetAnchors(low, isPoint ? low : Vector2(anchors.z, anchors.w));
    } else if (name == "pivot") {
      a_rect.SetPivot(Get<Vector2>(value));
    } else if (name == "at") {
      a_rect.SetAt(Get<Vector2>(value));
    } else if (name == "size") {
      a_rect.SetSizeDelta(Get<Vector2>(value));
    } else {
      throw ContentError("a rect has no " + name);
    }
  }
}

void TreeReader::Fill() {
  // Paths are resolved only now, when all objects and components exist. A component listed in this
  // file is filled after this loop, so its own fields win over a "set" of the same field.
  for (const auto& [object, member] : m_settings) {
    AtObject(*object, ".set.", member->name, [&] {
      const TreePath::Field field = TreePath::FindField(*object, member->name);
      if (field.steps.empty()) throw ContentError("there is no such field");
      m_reader.ReadAt(member->value, field);
    });
  }
  for (const auto& [component, json] : m_parts) {
    AtObject(component->Owner(), "/", component->Type().Name(), [&, &component = component, &json = json] {
      if (const Json* style = json->Find("style")) m_reader.ReadFields(FindStyle(*style), *component);
      m_reader.ReadFields(*json, *component, {"type", "style"});
    });
  }
  m_reader.Finish();
}

}  // namespace

Ref<EngineObject> ReadTreeFile(const ContentFile& a_file) {
  // The parsed Json is a temporary that lasts until ReadTree returns, as the reader's pointers
  // into it need.
  return ReadTree(ContentReader::Parse(a_file), a_file.name);
}

Ref<SceneObject> ReadTree(const Json& a_json, const std::string& a_name) {
  const Json* reference = a_json.Find("use");
  // FindUsed runs before anything is created, so its error needs no cleanup. With "use", a_name
  // isn't passed on, and the name comes from the copy or the file's "name".
  Ref<SceneObject> root = reference ? CopyTree(FindUsed(*reference)) : SceneObject::NewTemplate(a_name);
  if (a_json["name"].IsText()) root->SetName(*a_json["name"].AsText());
  // Must come before Make(): FindUsed relies on it to notice a "use" that leads back to this tree.
  AssetTable::RegisterLoading(*root);
  try {
    TreeReader reader(*root);
    reader.Make(a_json, *root);
    reader.Fill();
  } catch (...) {
    DestroyNow(root);
    throw;
  }
  return root;
}

std::vector<Ref<SceneObject>> ReadSceneFile(const ContentFile& a_file) {
  const Json json = ContentReader::Parse(a_file);
  const Ref<SceneObject> top = SceneObject::NewTemplate("");
  std::vector<Ref<SceneObject>> roots;
  try {
    // All trees of the scene hang below one nameless object and share one reader, so that the
    // fields of the first tree can refer to objects in the last. No component is filled until all
    // trees have been created.
    TreeReader reader(*top);
    for (const Json& tree : ItemsOf(json)) roots.push_back(&reader.MakeChild(tree, *top));
    reader.Fill();
  } catch (...) {
    DestroyNow(top);
    throw;
  }
  return roots;
}

}  // namespace qorv
