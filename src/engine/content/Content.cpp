/*
 * Keeps one content folder with its asset table and template ids in a shared State, and looks up,
 * loads and checks assets through it. The folder is set on first use by Assets, so functions that
 * need it call Assets or Ids first. Delayed loads and requests to unload wait in queues that
 * LoadWhatIsDue works off in the Inbox phase of the frame loop. Scenes come from the folder or,
 * failing that, from a loaded bundle.
 */
#include "engine/content/Content.h"

#include <algorithm>
#include <charconv>
#include <deque>
#include <iterator>
#include <memory>

#include "engine/content/Asset.h"
#include "engine/content/AssetTable.h"
#include "engine/content/Bundle.h"
#include "engine/content/ContentCheck.h"
#include "engine/content/ContentFolder.h"
#include "engine/content/FileForm.h"
#include "engine/content/TreeFile.h"
#include "engine/frame/FrameLoop.h"
#include "engine/scene/Scenes.h"
#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "foundation/files/Xml.h"
#include "foundation/logging/Log.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE_ENUM(LoadPriority) {
  QORV_MEMBERS(LoadPriority, Low, BelowNormal, Normal, High);
}

namespace {

LogSubSystem& Channel() {
  static LogSubSystem& SubSys = LogSubSystem::Create("Content", LogLevel::All);
  return SubSys;
}

struct Later {
  Ref<Operation> operation;
  std::function<Ref<EngineObject>()> load;
};

struct State {
  std::unique_ptr<ContentFolder> folder;
  std::unique_ptr<AssetTable> assets;
  std::optional<TemplateIds> ids;
  LoadPriority priority = LoadPriority::Normal;
  std::deque<Later> later;
  std::vector<Ref<Operation>> unloading;
  std::vector<Content::CheckRule> rules;
  std::vector<Content::AssetRule> assetRules;
};

State& The() {
  // Never deleted, so it can still be used while static objects are destroyed at exit.
  static State& state = *new State;
  return state;
}

std::string ReadFile(const std::string& a_path) {
  // SetFolder gives the table the paths in Files() and the ids file, so a path without an entry
  // here is the ids file.
  const auto found = The().folder->Files().find(a_path);
  // Unpacked content has no file with the template ids, so it is generated.
  if (found == The().folder->Files().end()) return WriteTemplateIds(Content::Ids());
  return Files::Read(found->second);
}

AssetTable& Assets() {
  State& state = The();
  if (!state.assets) {
    const std::string& data = Folders::Data();
    // The parent is found by cutting at the last slash: "/game/data" gives "/game".
    Content::SetFolder(data.substr(0, data.rfind('/')));
  }
  return *state.assets;
}

std::optional<Scenes::Trees> ReadScene(const std::string& a_name) {
  try {
    // Called for its effect: it sets the folder that is used below.
    Assets();
    ContentFile file;
    const ContentFolder::Places& scenes = The().folder->Scenes();
    const auto found = scenes.find(a_name);
    if (found != scenes.end()) {
      file = {a_name + ".scene", a_name, Files::Read(found->second)};
    } else if (!Bundle::FindScene(a_name, file)) {
      // An unknown scene gives an empty result without a log entry; only a scene that fails to
      // load is logged.
      return std::nullopt;
    }
    return ReadSceneFile(file);
  } catch (const std::exception& error) {
    log::Final(Channel().Error() + a_name + ".scene: " + error.what());
    return std::nullopt;
  }
}

void LoadWhatIsDue() {
  // In seconds and indexed by LoadPriority, so the order has to match the enum.
  constexpr double c_shares[] = {0.002, 0.004, 0.010, 0.050};
  State& state = The();
  const double end = Clock::Real() + c_shares[static_cast<size_t>(state.priority)];
  // The count is taken before the loop, so loads that are queued by a load wait for the next
  // frame.
  for (size_t due = state.later.size(); due > 0; --due) {
    const Later later = std::move(state.later.front());
    state.later.pop_front();
    later.operation->Finish(later.load());
    // Checked after loading, so an asset that takes 15 ms at Normal exceeds the 10 ms, but is
    // finished before the loop ends.
    if (Clock::Real() >= end) break;
  }
  // The requests stay queued while UnloadUnused returns true, and one pass that returns false
  // finishes all of them together.
  if (state.unloading.empty() || AssetTable::UnloadUnused()) return;
  // The list is emptied first, so a request that is made while these finish is kept for a later
  // pass.
  for (const Ref<Operation>& operation : std::exchange(state.unloading, {})) operation->Finish();
}

[[maybe_unused]] const bool s_registered = [] {
  FrameLoop::Register(FrameLoop::Phase::Inbox, &LoadWhatIsDue);
  Scenes::SetSource(&ReadScene);
  return true;
}();

}  // namespace

void Content::SetFolder(std::string a_folder) {
  State& state = The();
  state.folder = std::make_unique<ContentFolder>(a_folder);
  // Ids reads or generates the map again for the new folder. Entries made by Add are dropped with
  // the old map.
  state.ids.reset();
  if (state.assets) AssetTable::Retire(std::move(state.assets));
  state.assets = std::make_unique<AssetTable>(&ReadFile);
  for (const auto& [path, place] : state.folder->Files()) state.assets->AddFile(path);
  // Makes the ids loadable even if the folder has no such file; ReadFile then generates the text.
  if (!state.folder->Files().contains(ContentFolder::c_idsFile)) state.assets->AddFile(ContentFolder::c_idsFile);
}

Ref<EngineObject> Content::Load(const TypeInfo& a_class, std::string_view a_address) {
  return Assets().Load(a_class, a_address);
}

Ref<Operation> Content::LoadLater(const TypeInfo& a_class, std::string a_address) {
  // The class is captured by reference and must outlive the operation, while the address is owned
  // by the function.
  return DoLater([&a_class, address = std::move(a_address)] { return Load(a_class, address); });
}

Ref<Operation> Content::DoLater(std::function<Ref<EngineObject>()> a_load) {
  Ref<Operation> operation = New<Operation>();
  The().later.push_back({operation, std::move(a_load)});
  return operation;
}

LoadPriority Content::Priority() {
  return The().priority;
}
void Content::SetPriority(LoadPriority a_priority) {
  The().priority = a_priority;
}

const std::map<int32_t, std::string>& Content::Ids() {
  Assets();
  State& state = The();
  if (!state.ids) {
    const auto written = state.folder->Files().find(ContentFolder::c_idsFile);
    std::vector<std::string> faults;
    try {
      // If reading throws, ids stays empty and the search below replaces the written table.
      if (written != state.folder->Files().end()) state.ids = ReadTemplateIds(Files::Read(written->second));
    } catch (const std::exception& error) {
      faults.push_back(written->first + ": " + error.what());
    }
    if (!state.ids) state.ids = state.folder->FindIds(faults);
    // The map is kept, so these faults are logged once for each time it is built.
    for (const std::string& fault : faults) log::Final(Channel().Error() + fault);
  }
  return *state.ids;
}

void Content::AddCheck(CheckRule a_rule) {
  The().rules.push_back(a_rule);
}
void Content::AddCheck(AssetRule a_rule) {
  The().assetRules.push_back(a_rule);
}

bool Content::CheckAll() {
  AssetTable& assets = Assets();
  // Refers into the State, so no rule or load called from here may call SetFolder, which replaces
  // the folder and the table.
  const ContentFolder& folder = *The().folder;
  std::vector<std::string> faults = folder.Faults();
  // Called only for the faults it adds; the map it returns is not needed.
  folder.FindIds(faults);
  auto add = [&](const std::string& a_path, const std::vector<std::string>& a_faults) {
    for (const std::string& fault : a_faults) faults.push_back(a_path + ": " + fault);
  };
  // Records failed loads, which add no entry to faults here but still make the result false.
  bool isSound = true;
  for (const auto& [path, place] : folder.Files()) {
    const TypeInfo& type = AssetTable::ClassOf(path);
    const Ref<EngineObject> asset = assets.Load(type, AssetTable::AddressOf(path));
    // A waiting file is only tested for being loadable; the other checks do not apply to it yet.
    if (folder.Waiting().contains(path)) {
      if (asset) faults.push_back(path + " can be loaded, but is listed in waiting.txt");
      continue;
    }
    if (!asset) isSound = false;
    if (&type != &TextResource::StaticType()) add(path, CheckNames(Files::Read(place)));
    const std::string fault = path.ends_with(".xml") ? XmlDocument().Read(Files::Read(place)) : "";
    if (!fault.empty()) add(path, {fault});
    if (const Ref<SceneObject> tree = As<SceneObject>(asset)) add(path, CheckTree(*tree));
    for (const AssetRule rule : The().assetRules) {
      if (asset) add(path, rule(*asset));
    }
  }
  for (const std::string& path : folder.Waiting()) {
    if (!folder.Files().contains(path)) faults.push_back(path + " is listed in waiting.txt, but does not exist");
  }
  for (const auto& [name, place] : folder.Scenes()) {
    const std::optional<Scenes::Trees> trees = ReadScene(name);
    if (!trees) isSound = false;
    add(name + ".scene", CheckNames(Files::Read(place)));
    for (const Ref<SceneObject>& tree : trees.value_or(Scenes::Trees())) {
      add(name + ".scene: " + tree->Name(), CheckTree(*tree));
      for (const AssetRule rule : The().assetRules) add(name + ".scene: " + tree->Name(), rule(*tree));
      // The trees were read only for this check, so they are destroyed after the rules have seen
      // them.
      DestroyNow(tree);
    }
  }
  for (const CheckRule rule : The().rules) std::ranges::move(rule(), std::back_inserter(faults));
  for (const std::string& fault : faults) log::Final(Channel().Error() + fault);
  return isSound && faults.empty();
}

void Content::Add(std::string a_address, int32_t a_id, Ref<EngineObject> a_asset) {
  // Builds the map first, since the next line writes to it. An id that is already known gets the
  // new address.
  Ids();
  if (a_id != 0) (*The().ids)[a_id] = a_address;
  Assets().AddAsset(a_address, std::move(a_asset));
}

void Content::Unload(EngineObject* a_asset) {
  DestroyNow(a_asset);
}

Ref<Operation> Content::UnloadUnused() {
  The().unloading.push_back(New<Operation>());
  return The().unloading.back();
}

Ref<EngineObject> Content::Resolve(const TypeInfo& a_class, std::string_view a_reference) {
  Assets();
  int32_t id = 0;
  const char* end = a_reference.data() + a_reference.size();
  // The whole text has to be a positive number: "12" is an id, but "12a", "-5" and "0" are
  // addresses. A number too large for int32_t leaves id at 0 and also counts as an address.
  const bool isId = std::from_chars(a_reference.data(), end, id).ptr == end && id > 0;
  if (!isId) return AssetTable::Resolve(a_class, a_reference);
  // Check the bundles first: downloaded ones may be newer than the id table that was shipped with the program.
  const auto known = Ids().find(id);
  for (const std::string& path : {Bundle::FindPath(id), known == Ids().end() ? "" : known->second}) {
    if (path.empty()) continue;
    // Assets created by code have no ending.
    if (Ref<EngineObject> made = AssetTable::Resolve(a_class, path)) return made;
    // The paths of files have an ending, which addresses lack: "Common/Hint.tree" is looked up as
    // "Common/Hint".
    if (Ref<EngineObject> found = AssetTable::Resolve(a_class, AssetTable::AddressOf(path))) return found;
  }
  return nullptr;
}

}  // namespace qorv
