// Screens by the name of their id in the settings; none where the content has no such screen.
//
//   if (auto* guild = OpenScreen<GuildChatView>(&QorvUISettings::GuildChatTID)) guild->ShowGuildMembersView();
#pragma once

#include <concepts>

#include "ui/base/MainUICanvas.h"
#include "ui/base/QorvUISettings.h"
#include "ui/flow/FlowServices.h"

namespace qorv {

template <class T = SceneObject>
T* OpenScreen(int32_t (QorvUISettings::*a_tid)() const) {
  const QorvUISettings* screens = FlowServices::Screens();
  MainUICanvas* canvas = MainUICanvas::Instance();
  if (!screens || !canvas) return nullptr;
  if constexpr (std::same_as<T, SceneObject>) {
    return canvas->LoadAndInstantiateTID((screens->*a_tid)());
  } else {
    return canvas->LoadAndInstantiateTID<T>((screens->*a_tid)());
  }
}

}  // namespace qorv
