// Adds checks of tutorials and deep links to Content::CheckAll: tutorials may only name objects and screen classes that
// exist, and links may only open screens and maps. In the game, a misspelt name would stop a tutorial forever without
// an error message.
#include <fmt/format.h>

#include <algorithm>
#include <filesystem>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "analytics/links/DeepLinkSettings.h"
#include "engine/content/Content.h"
#include "engine/scene/SceneObject.h"
#include "foundation/types/ObjectList.h"
#include "foundation/types/TypeInfo.h"
#include "foundation/types/Types.h"
#include "simulation/economy/rules/ResultList.h"
#include "tutorial/TutorialSequence.h"

namespace qorv {

namespace {

// Fields that contain one or more object names, for example "Arsenal", or "Menu/Arsenal" for a child of "Menu".
const std::set<std::string_view> c_objectNames = {
    "m_attachedTo",  "m_btnName",          "m_buttonName",      "m_buttonNames", "m_endTargetName",    "m_objectName",
    "m_objectNames", "m_objectToAttachTo", "m_objectToTurnOff", "m_slotNames",   "m_textChangeTarget", "m_toggleNames"};
// Fields that contain the class name of a screen.
const std::set<std::string_view> c_classNames = {"m_panelType"};

// The results that deep links may use. Anybody can create a link and open it any number of times, so results that give
// or take something or mark something as complete must not be in this list.
const std::set<std::string_view> c_waysToPlaces = {
    "CloseWorldMapResult",  "OpenSocialPanelResult", "ResEnterWorldMap", "ResOpenDefenseRewardsUI", "ResOpenEventUI",
    "ResOpenFriendRequest", "ResOpenGuildRequest",   "ResOpenGuildUI",   "ResOpenReadySafe",        "ResOpenUI",
    "ReturnHomeRes"};

// The screens that ResOpenUI can open. Others stay empty, because they need data from their caller.
const std::set<std::string_view> c_screensOfLinks = {
    "ActiveEventsUI", "ArsenalUI",   "FriendsUI",  "GuildSearchUI",     "MailboxPanel",        "MissionsUI",
    "NewspaperUI",    "OptionsView", "QorvShopUI", "RankLeaderboardUI", "RankRewardsDetailsUI"};

// The names of all objects in trees and scenes, and "parent/child" pairs. The names of root objects are also kept
// separately, since these can be placed below any parent.
struct {
  std::set<std::string> all;
  std::set<std::string> roots;
} s_names;
std::vector<Ref<TutorialSequence>> s_tutorials;
std::vector<std::string> s_faults;

void CollectNames(const SceneObject& a_object) {
  s_names.all.insert(a_object.Name());
  for (int i = 0; i < a_object.ChildCount(); ++i) {
    s_names.all.insert(a_object.Name() + "/" + a_object.Child(i)->Name());
    CollectNames(*a_object.Child(i));
  }
}

bool IsThere(const std::string& a_path) {
  std::string parent;
  for (size_t start = 0; start <= a_path.size();) {
    const size_t end = std::min(a_path.find('/', start), a_path.size());
    std::string name = a_path.substr(start, end - start);
    // Instances are called "Name(Clone)", and list entries have a number after that.
    const size_t copy = name.find("(Clone)");
    if (copy != std::string::npos && name.find_first_not_of("0123456789", copy + 7) == std::string::npos) {
      name.resize(copy);
    }
    if (!s_names.all.contains(name)) return false;
    if (!parent.empty() && !s_names.roots.contains(name) && !s_names.all.contains(parent + "/" + name)) return false;
    parent = name;
    start = end + 1;
  }
  return true;
}

void CheckName(const FieldInfo& a_field, const std::string& a_name, const std::string& a_place) {
  if (a_name.empty()) return;
  if (c_objectNames.contains(a_field.Name()) && !IsThere(a_name)) {
    s_faults.push_back(fmt::format("{}: no tree has an object {}", a_place, a_name));
  }
  if (c_classNames.contains(a_field.Name()) && !Types::Find(a_name)) {
    s_faults.push_back(fmt::format("{}: there is no class {}", a_place, a_name));
  }
}

void CheckRecord(const Object& a_record, const std::string& a_place);

void CheckField(const FieldInfo& a_field, const TypeInfo& a_type, const void* a_address, const std::string& a_place) {
  switch (a_type.Kind()) {
    case TypeKind::Text:
      return CheckName(a_field, *static_cast<const std::string*>(a_address), a_place);
    case TypeKind::Class:
      return CheckRecord(*static_cast<const Object*>(a_address), a_place);
    case TypeKind::Reference:
      if (const Ref<Object> record = Value(a_type, a_address).GetObject()) CheckRecord(*record, a_place);
      return;
    case TypeKind::List:
      for (size_t i = 0; i < a_type.List().count(a_address); ++i) {
        CheckField(a_field, a_type.Element(), a_type.List().at(const_cast<void*>(a_address), i),
                   fmt::format("{}[{}]", a_place, i));
      }
      return;
    default:
      return;
  }
}

void CheckRecord(const Object& a_record, const std::string& a_place) {
  if (auto* list = dynamic_cast<ObjectList*>(const_cast<Object*>(&a_record))) {
    for (size_t i = 0; i < list->Count(); ++i) {
      const Value item = list->At(i);
      if (item.GetObject()) CheckRecord(*item.GetObject(), fmt::format("{}[{}]", a_place, i));
    }
    return;
  }
  if (a_record.Type().Is(EngineObject::StaticType()) && !a_record.Type().Is(TutorialSequence::StaticType())) return;
  if (a_record.Type().Name() == "SetPlayerToTutorialPvPBandResult") {
    s_faults.push_back(a_place + ": the player would lose this rank at the next start");
  }
  for (const FieldInfo* field : a_record.Type().AllFields()) {
    const void* address = field->Address(&a_record);
    if (address) CheckField(*field, field->Stored(), address, a_place + "." + field->Name());
  }
}

std::vector<std::string> CheckAsset(const EngineObject& a_asset) {
  std::vector<std::string> faults;
  if (const auto* tree = dynamic_cast<const SceneObject*>(&a_asset)) {
    s_names.roots.insert(tree->Name());
    CollectNames(*tree);
  } else if (const auto* tutorial = dynamic_cast<const TutorialSequence*>(&a_asset)) {
    s_tutorials.emplace_back(const_cast<TutorialSequence*>(tutorial));
  } else if (const auto* links = dynamic_cast<const DeepLinkSettings*>(&a_asset)) {
    for (const DeepLinkSettings::DeepLinkClientData& link : links->m_deepLinkClientData) {
      for (int32_t i = 0; link.m_results && i < link.m_results->GetResultCount(); ++i) {
        const ServerShared::Result* result = link.m_results->GetResult(i);
        if (const FieldInfo* screen = result ? result->Type().FindField("m_uiTid") : nullptr) {
          const auto file = Content::Ids().find(screen->Get(result).To<int32_t>());
          const std::string name = file == Content::Ids().end() ? "" : std::filesystem::path(file->second).stem();
          if (!c_screensOfLinks.contains(name)) {
            faults.push_back(fmt::format("link {} cannot open the screen {}", link.m_deepLinkTypeId, name));
          }
        }
        if (!result || c_waysToPlaces.contains(result->Type().Name())) continue;
        faults.push_back(fmt::format("link {} has {}, which does more than lead to a place", link.m_deepLinkTypeId,
                                     result->Type().Name()));
      }
    }
  }
  return faults;
}

std::vector<std::string> CheckTutorials() {
  for (const Ref<TutorialSequence>& tutorial : std::exchange(s_tutorials, {})) {
    if (tutorial) CheckRecord(*tutorial, fmt::format("tutorial {}", tutorial->ID()));
  }
  s_names = {};
  return std::exchange(s_faults, {});
}

[[maybe_unused]] const bool s_registered = [] {
  Content::AddCheck(&CheckAsset);
  Content::AddCheck(&CheckTutorials);
  return true;
}();

}  // namespace

}  // namespace qorv
