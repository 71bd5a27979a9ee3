#include "engine/screen/Layers.h"

#include <algorithm>
#include <array>

#include "foundation/files/Files.h"
#include "foundation/files/Folders.h"
#include "foundation/json/Json.h"
#include "foundation/logging/Log.h"

namespace qorv {

namespace {

struct Names {
  std::array<std::string, 32> layers;
  std::vector<std::string> tags;
  std::vector<std::string> sortingLayers;
};

std::vector<std::string> TextsOf(const Json& a_list) {
  std::vector<std::string> texts;
  for (const Json& item : a_list.Items()) texts.push_back(item.AsText().value_or(""));
  return texts;
}

Names Load() {
  Names names;
  names.layers[0] = "Default";
  names.tags = {"Untagged"};
  names.sortingLayers = {"Default"};
  try {
    const Json file = Json::Parse(Files::Read(Folders::Data() + "/layers.json"));
    for (const JsonMember& layer : file["layers"].Members()) {
      const int number = layer.value.AsInt().value_or(-1);
      if (number < 0 || number >= 32) throw JsonError("Layer \"" + layer.name + "\" has no number from 0 to 31");
      names.layers[static_cast<size_t>(number)] = layer.name;
    }
    names.tags = TextsOf(file["tags"]);
    names.sortingLayers = TextsOf(file["sortingLayers"]);
  } catch (const std::exception& error) {
    static LogSubSystem& SubSys = LogSubSystem::Create("Layers", LogLevel::All);
    log::Final(SubSys.Error() + "layers.json: " + error.what());
  }
  return names;
}

const Names& TheNames() {
  static const Names names = Load();
  return names;
}

}  // namespace

int Layers::Find(std::string_view a_name) {
  const auto& layers = TheNames().layers;
  const auto found = std::ranges::find(layers, a_name);
  return found == layers.end() || a_name.empty() ? -1 : static_cast<int>(found - layers.begin());
}

const std::vector<std::string>& Layers::Tags() {
  return TheNames().tags;
}

int Layers::SortingPlace(std::string_view a_name) {
  const std::vector<std::string>& layers = TheNames().sortingLayers;
  const auto found = std::ranges::find(layers, a_name);
  return found == layers.end() ? 0 : static_cast<int>(found - layers.begin());
}

}  // namespace qorv
