// Opens a screen whose template id is in QorvUISettings. Returns null if the content has no such screen.
//
//   if (auto* guild = OpenScreen<GuildChatView>(&QorvUISettings::GuildChatTID)) guild->ShowGuildMembersView();
#pragma once

#include <concepts>

#include "ui/base/MainUICanvas.h"

namespace qorv {

class QorvUISettings;

int32_t IdOfScreen(int32_t (QorvUISettings::*a_tid)() const);  // 0 if the settings are not loaded

template <class T = SceneObject>
T* OpenScreen(int32_t (QorvUISettings::*a_tid)() const) {
  MainUICanvas* canvas = MainUICanvas::Instance();
  if (!canvas) return nullptr;
  if constexpr (std::same_as<T, SceneObject>) {
    return canvas->LoadAndInstantiateTID(IdOfScreen(a_tid));
  } else {
    return canvas->LoadAndInstantiateTID<T>(IdOfScreen(a_tid));
  }
}

}  // namespace qorv
