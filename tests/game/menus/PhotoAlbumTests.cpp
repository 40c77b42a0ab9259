#include "game/menus/garage/PhotoAlbum.h"

#include <gtest/gtest.h>

#include <functional>
#include <set>

namespace menus {
namespace {

// A photograph is taken anew when its bus looks different, and only then.
TEST(PhotoAlbum, KnowsAPhotographByAllThatItShows) {
    const BusPhoto bus{.design = {}, .outfit = world::BusLivery{.name = "Marigold"}};
    EXPECT_EQ(PhotoAlbum::GetName(bus), PhotoAlbum::GetName(BusPhoto(bus)));
    const std::function<void(BusPhoto&)> changes[] = {
        [](BusPhoto& photo) { photo.design.windows = 5; },
        [](BusPhoto& photo) { photo.outfit.livery.name = "Marigold 2"; },
        [](BusPhoto& photo) { photo.outfit.livery.wave = engine::Color::Black(); },
        [](BusPhoto& photo) { photo.outfit.livery.pattern = world::BusPattern::Lotus; },
        [](BusPhoto& photo) { photo.outfit.fabric.emplace(); },
        [](BusPhoto& photo) {
            photo.outfit.parts = {{garage::CustomizablePartType::Tyres, garage::CustomizationType::Type2}};
        },
        [](BusPhoto& photo) { photo.shot = BusShot::Roof; },
    };
    std::set<std::string> names{PhotoAlbum::GetName(bus)};
    for (const auto& change : changes) {
        BusPhoto changed = bus;
        change(changed);
        EXPECT_TRUE(names.insert(PhotoAlbum::GetName(changed)).second) << names.size();
    }
}

} // namespace
} // namespace menus
