/*
 * Maps content paths to slots and makes each asset on first request. Load and LoadFile look up
 * slots by address or file name, Pick takes the first that yields the requested class, and Get
 * makes the asset with the form of its slot, which may load further assets through Resolve. The
 * static lists s_loading and s_loaded connect such nested loads across tables, so that a failure
 * also destroys what was loaded along with it. UnloadUnused counts references over all tables and
 * destroys the assets that are reached neither from outside nor from a kept asset.
 */
#include "engine/content/AssetTable.h"

#include <algorithm>
#include <map>
#include <unordered_set>

#include "engine/content/Asset.h"
#include "engine/content/ContentReader.h"
#include "engine/content/FileForm.h"
#include "engine/content/ObjectTable.h"
#include "engine/content/TreeFile.h"
#include "engine/scene/SceneObject.h"
#include "foundation/logging/Log.h"
#include "foundation/types/ObjectFields.h"
#include "foundation/types/Types.h"

namespace qorv {

// Constant initialisation lets tables register themselves while globals of other files are still
// being constructed.
constinit std::vector<AssetTable*> AssetTable::s_all;
constinit std::vector<AssetTable::Slot*> AssetTable::s_loading;
constinit std::vector<AssetTable::Slot*> AssetTable::s_loaded;

namespace {

std::string_view NameOf(std::string_view a_path) {
  return a_path.substr(a_path.rfind('/') + 1);
}

std::string_view ExtensionOf(std::string_view a_path) {
  const std::string_view name = NameOf(a_path);
  // Without a dot, rfind returns npos and the minimum turns it into an empty ending. Only the name
  // is searched, so "a.b/c" has no ending.
  return name.substr(std::min(name.rfind('.'), name.size()));
}

struct Form {
  const TypeInfo* type;
  const FileForm* form;
};

// The FileForm marks of all described classes, by file ending and by source class.
struct Forms {
  std::map<std::string, Form, std::less<>> byEnding;
  std::multimap<const TypeInfo*, Form> bySource;

  Forms() {
    static const Ref<FileForm> s_tree = New<FileForm>(".tree", &ReadTreeFile);
    byEnding[".tree"] = {&SceneObject::StaticType(), s_tree.Get()};
    for (const TypeInfo* type : Types::All()) {
      for (const Ref<Mark>& mark : type->OwnMarks()) {
        if (mark->Type().Is(FileForm::StaticType())) Add({type, static_cast<const FileForm*>(mark.Get())});
      }
    }
  }
  // Enters the form once per ending, so ".a .b" gives two entries. If two forms declare the same
  // ending, the one added last wins.
  void Add(Form a_form) {
    if (a_form.form->source) bySource.emplace(a_form.form->source, a_form);
    std::string_view endings = a_form.form->endings;
    while (!endings.empty()) {
      const size_t end = std::min(endings.find(' '), endings.size());
      byEnding[std::string(endings.substr(0, end))] = a_form;
      endings.remove_prefix(std::min(end + 1, endings.size()));
    }
  }
  Form For(std::string_view a_path) const {
    static const Ref<FileForm> s_text = New<FileForm>(
        "", [](const ContentFile& a_file) -> Ref<EngineObject> { return New<TextResource>(a_file.bytes); });
    const auto found = byEnding.find(ExtensionOf(a_path));
    return found == byEnding.end() ? Form{&TextResource::StaticType(), s_text.Get()} : found->second;
  }
  // Built on first use, so classes must be described by then to be included. It is never deleted
  // and stays usable during static destruction.
  static const Forms& All() {
    static const Forms& forms = *new Forms;
    return forms;
  }
};

bool IsComponentClass(const TypeInfo& a_class) {
  return a_class.Is(Component::StaticType()) || a_class.Kind() == TypeKind::Interface;
}

// True if an asset of type a_type may be, or may contain, an instance of a_class.
bool CanProvide(const TypeInfo& a_type, const TypeInfo& a_class) {
  // The type of a slot may be just a base class, as for `.data` files, so a request for a derived
  // class must load the asset to find out. Interfaces pass for every slot, since any class could
  // implement them.
  return a_type.Fits(a_class) || a_class.Is(a_type) || a_class.Kind() == TypeKind::Interface ||
         (&a_type == &SceneObject::StaticType() && IsComponentClass(a_class));
}

// Lets a tree stand in for one of its components. A null result makes Pick go on to the next slot.
Ref<EngineObject> AsClass(const Ref<EngineObject>& a_asset, const TypeInfo& a_class) {
  if (!a_asset || a_asset->Type().Fits(a_class)) return a_asset;
  const Ref<SceneObject> tree = As<SceneObject>(a_asset);
  return tree && IsComponentClass(a_class) ? tree->Get(a_class) : nullptr;
}

}  // namespace

AssetTable::AssetTable(ReadFile a_read) : m_read(std::move(a_read)) {
  s_all.push_back(this);
}

AssetTable::~AssetTable() {
  std::erase(s_all, this);
}

// Adds a slot for the file itself and one for each form whose source is exactly the class of that
// slot. The latter point to the first slot and are made from its asset instead of reading the
// file.
void AssetTable::AddFile(std::string a_path) {
  const Forms& forms = Forms::All();
  const Form form = forms.For(a_path);
  auto add = [&](const Form& a_form, Slot* a_source) {
    // The slots are allocated individually, so the raw pointers in the indexes and in `source`
    // stay valid when m_slots grows.
    auto& slot = m_slots.emplace_back(new Slot{this, a_path, a_form.type, a_form.form, a_source, nullptr});
    // An asset that is loaded from its own file takes precedence over one that is made from another asset.
    std::vector<Slot*>& slots = m_byAddress[std::string(AddressOf(a_path))];
    // Inserts before the first slot that has a source. Adding file slot A, then M made from A,
    // then file slot B gives the order A, B, M.
    slots.insert(
        a_source ? slots.end() : std::ranges::find_if(slots, [](const Slot* a_slot) { return a_slot->source; }),
        slot.get());
    m_byName[std::string(NameOf(a_path))].push_back(slot.get());
    return slot.get();
  };
  Slot* slot = add(form, nullptr);
  const auto [first, last] = forms.bySource.equal_range(form.type);
  for (auto made = first; made != last; ++made) add(made->second, slot);
}

// Without a form, Get returns the asset as it is and UnloadUnused keeps it. a_asset must not be
// null, since its type is read.
void AssetTable::AddAsset(const std::string& a_address, Ref<EngineObject> a_asset) {
  const TypeInfo* type = &a_asset->Type();
  const auto& slot = m_slots.emplace_back(new Slot{this, a_address, type, nullptr, nullptr, std::move(a_asset)});
  if (a_address.empty()) return;  // kept alive, but cannot be found
  std::vector<Slot*>& slots = m_byAddress[a_address];
  slots.insert(slots.begin(), slot.get());  // takes precedence over a file with the same address
}

Ref<EngineObject> AssetTable::Load(const TypeInfo& a_class, std::string_view a_address) {
  const auto found = m_byAddress.find(std::string(a_address));
  return found == m_byAddress.end() ? nullptr : Pick(found->second, a_class);
}

Ref<EngineObject> AssetTable::LoadFile(const TypeInfo& a_class, std::string_view a_fileName) {
  const auto found = m_byName.find(std::string(a_fileName));
  return found == m_byName.end() ? nullptr : Pick(found->second, a_class);
}

// Tries the slots in order of precedence. One that fails to load, or turns out to hold another
// class, is passed over.
Ref<EngineObject> AssetTable::Pick(const std::vector<Slot*>& a_slots, const TypeInfo& a_class) {
  for (Slot* slot : a_slots) {
    if (!CanProvide(*slot->type, a_class)) continue;
    if (Ref<EngineObject> found = AsClass(Get(*slot), a_class)) return found;
  }
  return nullptr;
}

Ref<EngineObject> AssetTable::Get(Slot& a_slot) {
  // Also returns an unfinished asset if RegisterLoading has stored it in the slot, which is how
  // circular references resolve. After a failure the slot is empty, so the next request tries
  // again.
  if (a_slot.asset || !a_slot.form) return a_slot.asset;
  if (a_slot.isLoading) throw ContentError(a_slot.path + " depends on itself");

  // Position of this slot in s_loaded. Nested loads append behind it, so everything from here on
  // was loaded for this asset.
  const size_t first = s_loaded.size();
  s_loaded.push_back(&a_slot);
  s_loading.push_back(&a_slot);
  a_slot.isLoading = true;
  Ref<EngineObject> asset;
  try {
    asset = Make(a_slot);
  } catch (const std::exception& error) {
    static LogSubSystem& SubSys = LogSubSystem::Create("Content", LogLevel::All);
    log::Final(SubSys.Error() + a_slot.path + ": " + error.what());
  }
  a_slot.isLoading = false;
  s_loading.pop_back();
  if (asset) {
    // Moved before counting: a second reference held by the local variable would be taken for one
    // of the asset's own.
    a_slot.asset = std::move(asset);
    a_slot.ownReferences = CountOwnReferences(first);
  } else {
    DestroyFailed(first);
  }
  // Until the outermost load ends, successful inner loads stay listed, because an outer one may
  // still fail and must then destroy them.
  if (s_loading.empty()) s_loaded.clear();
  return a_slot.asset;
}

// An asset without a name gets that of its file: "ui/Start.tree" becomes "Start". Exceptions from
// reading or making are left to Get.
Ref<EngineObject> AssetTable::Make(const Slot& a_slot) {
  const std::string name(AddressOf(NameOf(a_slot.path)));
  Ref<EngineObject> asset;
  if (a_slot.source) {
    // Goes through Get, so the source is loaded once and shared with requests for the source
    // itself. If it fails, this asset fails too.
    const Ref<EngineObject> source = Get(*a_slot.source);
    if (source) asset = a_slot.form->makeFrom(*source);
  } else {
    asset = a_slot.form->make({a_slot.path, name, a_slot.table->m_read(a_slot.path)});
  }
  if (asset && asset->Name().empty()) asset->SetName(name);
  return asset;
}

Ref<EngineObject> AssetTable::Resolve(const TypeInfo& a_class, std::string_view a_address) {
  Ref<EngineObject> found = s_loading.empty() ? nullptr : s_loading.back()->table->Load(a_class, a_address);
  for (size_t i = s_all.size(); !found && i > 0; --i) found = s_all[i - 1]->Load(a_class, a_address);
  return found;
}

const TypeInfo& AssetTable::ClassOf(std::string_view a_path) {
  return *Forms::All().For(a_path).type;
}

std::string_view AssetTable::AddressOf(std::string_view a_path) {
  return a_path.substr(0, a_path.size() - ExtensionOf(a_path).size());
}

// Does nothing outside of a load. During one, it fills the innermost slot early, so that Get
// returns the asset instead of reporting a dependency on itself.
void AssetTable::RegisterLoading(EngineObject& a_asset) {
  if (!s_loading.empty()) s_loading.back()->asset = &a_asset;
}

bool AssetTable::IsLoading(const EngineObject& a_asset) {
  return std::ranges::any_of(s_loading, [&](const Slot* a) { return a->asset == &a_asset; });
}

// Destroys everything that was loaded along with a failed asset, since it may refer to that asset.
void AssetTable::DestroyFailed(size_t a_first) {
  // Each slot is emptied before its asset is destroyed, so no lookup can return the destroyed
  // object and a later request loads it anew.
  for (size_t i = a_first; i < s_loaded.size(); ++i) DestroyNow(std::exchange(s_loaded[i]->asset, nullptr));
  s_loaded.resize(a_first);
}

void AssetTable::DestroyAll() {
  for (const std::unique_ptr<Slot>& slot : m_slots) DestroyNow(std::exchange(slot->asset, nullptr));
}

// --- Unloading ---

// Tables that were removed from use, but whose assets may still be referenced.
static std::vector<std::unique_ptr<AssetTable>>& s_retired = *new std::vector<std::unique_ptr<AssetTable>>;

// Finds out which assets are referenced by other assets, and which from outside. All objects and components of a tree
// count as one asset.
class AssetTable::Usage final : public ObjectFields::Follower {
 public:
  // Needs slots with assets. Registers all objects before following any fields, since Follow must
  // recognise references to assets later in the list. Example: an object with 3 references, one
  // from its slot and one from a described field, starts at 3 - 1 = 2 and ends at 1 outside
  // reference.
  explicit Usage(const std::vector<Slot*>& a_slots) : m_assets(a_slots.size()), m_owners(a_slots.size()) {
    // m_assets keeps its size from here on, so pointers to its elements stay valid.
    m_now = m_assets.data();
    for (const Slot* slot : a_slots) {
      Add(*slot->asset);
      ++m_now;
    }
    constexpr size_t c_ahead = 8;  // prefetch distance: the objects are scattered in memory
    for (size_t i = 0; i < m_all.size(); ++i) {
      if (i + c_ahead < m_all.size()) __builtin_prefetch(m_all[i + c_ahead].object);
      // Follow is not told who refers to the object, so it takes the referring asset from m_now.
      m_now = m_all[i].asset;
      ObjectFields::Of(*m_all[i].object).FollowAll(*m_all[i].object, *this);
    }
  }

  int OutsideReferences(size_t a_asset) const { return m_assets[a_asset].outside; }

  // Marks the asset and everything reachable from it. Skipping marked assets ends the walk on
  // cycles, and a cycle that no used asset refers to stays unmarked.
  void MarkUsed(size_t a_asset) {
    std::vector<Asset*> toMark{&m_assets[a_asset]};
    while (!toMark.empty()) {
      Asset& asset = *toMark.back();
      toMark.pop_back();
      if (std::exchange(asset.isUsed, true)) continue;
      toMark.insert(toMark.end(), asset.refersTo.begin(), asset.refersTo.end());
    }
  }
  bool IsUsed(size_t a_asset) const { return m_assets[a_asset].isUsed; }

 private:
  struct Asset {
    int outside = 0;
    std::vector<Asset*> refersTo;
    bool isUsed = false;
  };
  struct Part {
    EngineObject* object;
    Asset* asset;
  };

  // The count leaves out one reference to each object: that of its table, parent or owner.
  void Add(EngineObject& a_object) {
    m_owners.Add(&a_object, m_now);
    m_all.push_back({&a_object, m_now});
    m_now->outside += static_cast<int>(a_object.RefCount()) - 1;
    if (!a_object.Type().Is(SceneObject::StaticType())) return;
    const auto& tree = static_cast<SceneObject&>(a_object);
    for (const Ref<Component>& component : tree.Components()) __builtin_prefetch(component.Peek());
    for (const Ref<Component>& component : tree.Components()) Add(*component);
    for (int i = 0; i < tree.ChildCount(); ++i) Add(*tree.Child(i));
  }

  // Moves a reference from the outside count of its target to the links between assets. Other
  // objects that are not engine objects are followed through, once each, so that their references
  // are not subtracted twice and cycles end.
  Object* Follow(Object* a_referred) override {
    if (Asset* owner = m_owners.Find(a_referred)) {
      --owner->outside;
      m_now->refersTo.push_back(owner);
    } else if (!a_referred->Type().Is(EngineObject::StaticType()) && m_records.insert(a_referred).second) {
      ObjectFields::Of(*a_referred).FollowAll(*a_referred, *this);
    }
    return a_referred;
  }

  std::vector<Asset> m_assets;
  ObjectTable<Asset> m_owners;  // the assets that objects belong to
  std::vector<Part> m_all;
  std::unordered_set<const Object*> m_records;
  Asset* m_now = nullptr;
};

// Counts the references to a newly loaded asset that cannot be found through described fields. At this point, only the
// asset itself and the assets that were loaded for it can hold them.
int AssetTable::CountOwnReferences(size_t a_first) {
  // Failed loads were already cut from s_loaded, so each slot here has an asset, as Usage
  // requires. Index 0 is the new asset itself.
  const std::vector<Slot*> loaded(s_loaded.begin() + static_cast<ptrdiff_t>(a_first), s_loaded.end());
  return Usage(loaded).OutsideReferences(0);
}

// Lookups no longer find anything in the table, but it remains in s_all, so UnloadUnused still
// visits its assets.
void AssetTable::Retire(std::unique_ptr<AssetTable> a_table) {
  a_table->m_byAddress.clear();
  a_table->m_byName.clear();
  s_retired.push_back(std::move(a_table));
}

bool AssetTable::UnloadUnused() {
  std::vector<Slot*> slots;
  for (const AssetTable* table : s_all) {
    for (const std::unique_ptr<Slot>& slot : table->m_slots) {
      if (slot->asset) slots.push_back(slot.get());
    }
  }
  Usage usage(slots);
  for (size_t i = 0; i < slots.size(); ++i) {
    const bool isKept = !slots[i]->form || (slots[i]->asset->Flags() & ObjectFlags::NotUnloaded) != ObjectFlags::None;
    // Compares with the count taken after loading: an asset that had 2 such references then counts
    // as used from outside only from 3 on.
    if (isKept || usage.OutsideReferences(i) > slots[i]->ownReferences) usage.MarkUsed(i);
  }
  bool isAnyUnloaded = false;
  // Destroying waits until all marks are set, since a later asset may turn out to use an earlier
  // one.
  for (size_t i = 0; i < slots.size(); ++i) {
    if (usage.IsUsed(i)) continue;
    DestroyNow(std::exchange(slots[i]->asset, nullptr));
    isAnyUnloaded = true;
  }
  // Deleting a table removes it from s_all, so this must stay outside of the loop over s_all.
  std::erase_if(s_retired, [](const std::unique_ptr<AssetTable>& a_table) {
    return std::ranges::all_of(a_table->m_slots, [](const std::unique_ptr<Slot>& a) { return !a->asset; });
  });
  return isAnyUnloaded;
}

}  // namespace qorv
