#pragma once
// The game's icons, drawn by program and sharp in every size. Most are white and take the colour of their image; Cash,
// Gem, Key, Trophy, Gift and Wheel have colours of their own. Ad looks like Play, and says that an advertisement comes
// first.
//
//   image.SetSprite(ui::GetIcon(ui::Icon::Bus));
//   label.SetText("Earned <sprite name=Cash> 500");
//
// As resources they are "UI/Icons/Bus" and so on.

#include "engine/core/Enum.h"
#include "engine/ui/Sprite.h"

namespace ui {

GAME_ENUM(Icon, int,
          // Money and rewards
          Cash, Gem, Key, Trophy, Gift, Star, Crown, Ticket, Wheel,
          // Screens
          Home, Bus, Garage, Company, People, Driver, Job, Map, Pin, Store, Skills, Calendar, Chart, Mail, Radio,
          Camera,
          // What buttons do
          Back, Forward, Up, Down, Close, Check, Plus, Minus, Menu, Settings, Search, Edit, Refresh, Play, Ad, Pause,
          Lock, Unlock, Info, Help, Warning, Sound, Mute, Share, Trash, Eye,
          // Driving
          Fuel, Engine, Wrench, Horn, Lamp, Wiper, Mirror, Door, Brake, Seat, Steering, Route, Clock, Speed, Wash, Food,
          Sleep, TurnLeft, TurnRight, Temperature, Charge,
          // Weather
          Sun, Moon, Cloud, Rain, Storm)

engine::Ref<engine::Sprite> GetIcon(Icon icon);
// The first ones have: another colour over them only makes them muddy.
constexpr bool HasOwnColors(Icon icon) { return icon <= Icon::Gift; }

// Makes them resources, and known to all texts. Once, at the start.
void RegisterIcons();

} // namespace ui
