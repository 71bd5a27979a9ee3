// Tags and layers that identify the objects hit by a ray. Layers are numbers, not bit masks. Use Mask to combine
// several layers for Rays::First.
#pragma once

#include <cstdint>
#include <string_view>

namespace qorv {

struct ClientConstants {
  static constexpr std::string_view TAG_BUILDING = "Building";
  static constexpr std::string_view TAG_TOWN = "Town";
  static constexpr std::string_view TAG_CREATURE = "Creature";
  static constexpr std::string_view TAG_CITIZEN = "Citizen";
  static constexpr std::string_view TAG_TILE = "Tile";
  static constexpr std::string_view TAG_UNTAGGED = "Untagged";

  static constexpr int32_t LAYERMASK_BUILDING = 8;
  static constexpr int32_t LAYERMASK_CREATURE = 9;
  static constexpr int32_t LAYERMASK_TOWN = 11;  // the ground
  static constexpr int32_t LAYERMASK_DONTRENDER = 12;
  static constexpr int32_t LAYERMASK_3DImagesInGUI = 13;
  static constexpr int32_t LAYERMASK_CITIZEN = 14;
  static constexpr int32_t LAYERMASK_DEPLOY = 15;
  static constexpr int32_t LAYERMASK_MAP = 16;

  static constexpr std::string_view SORTINGLAYER_UI_FX = "UI_FX";

  template <class... Layers>
  static constexpr uint32_t Mask(Layers... a_layers) {
    return ((1u << a_layers) | ...);
  }
};

}  // namespace qorv
