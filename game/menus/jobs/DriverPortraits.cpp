#include "game/menus/jobs/DriverPortraits.h"

#include "game/career/player/AvatarPictures.h"
#include "game/ui/painting/PaintedImage.h"
#include "game/ui/painting/Portraits.h"

#include <algorithm>
#include <array>

using career::AvatarID;
using ui::BeardStyle;
using ui::Hairstyle;

namespace menus {

namespace {

constexpr std::uint32_t black = 0x2A2226;
constexpr std::uint32_t brown = 0x4A3328;
constexpr std::uint32_t grey = 0xB9BCC4;

struct Face {
    AvatarID picture;
    ui::Sitter sitter;
};

// Like those that the player can choose for himself, but nobody's twin. Hair, beard, glasses, whether a woman, skin,
// hair's colour, headwear, shirt.
constexpr std::array<Face, 14> faces = {{
    {AvatarID::AvatarTwo, {Hairstyle::Long, BeardStyle::None, false, true, 0xC98A5B, black, 0, 0xF04E58}},
    {AvatarID::AvatarThree, {Hairstyle::Parted, BeardStyle::Moustache, true, false, 0xA86A40, black, 0, 0x2FBE74}},
    {AvatarID::AvatarFour, {Hairstyle::Bun, BeardStyle::None, true, true, 0xB97C50, black, 0, 0x8B5FBF}},
    {AvatarID::AvatarFive, {Hairstyle::Turban, BeardStyle::Full, false, false, 0xB27347, black, 0xF04E58, 0x34406F}},
    {AvatarID::AvatarSix, {Hairstyle::Curly, BeardStyle::None, false, false, 0x8A5331, black, 0, 0xFFB422}},
    {AvatarID::AvatarSeven, {Hairstyle::Short, BeardStyle::None, false, false, 0xC08355, brown, 0, 0x2F8CF0}},
    {AvatarID::AvatarEight, {Hairstyle::Long, BeardStyle::None, true, true, 0xA96C42, brown, 0, 0x2FBE74}},
    {AvatarID::AvatarNine, {Hairstyle::Bald, BeardStyle::Moustache, true, false, 0xB67A4D, grey, 0, 0x9C3F3F}},
    {AvatarID::AvatarTen, {Hairstyle::Cap, BeardStyle::None, false, false, 0xCB8D60, brown, 0x2F5FA8, 0xF4EFE6}},
    {AvatarID::AvatarEleven,
     {Hairstyle::Turban, BeardStyle::Moustache, true, false, 0xA4673E, grey, 0x2FBE74, 0xF4EFE6}},
    {AvatarID::AvatarTwelve, {Hairstyle::Bun, BeardStyle::None, false, true, 0x95592F, black, 0, 0xF7C948}},
    {AvatarID::AvatarThirteen, {Hairstyle::Parted, BeardStyle::Moustache, false, false, 0xBD8052, grey, 0, 0x4F6D8F}},
    {AvatarID::AvatarFourteen, {Hairstyle::Curly, BeardStyle::Full, false, false, 0x8F5733, black, 0, 0xF4EFE6}},
    {AvatarID::AvatarFifteen, {Hairstyle::Long, BeardStyle::None, false, true, 0xD19A70, 0x7A3B2E, 0, 0x2F8CF0}},
}};

} // namespace

static constexpr int pixels = 256;

static ui::Sitter GetSitter(const company::EmployeeSO& driver) {
    const auto own = std::ranges::find(faces, driver.employeeImage, &Face::picture);
    ui::Sitter sitter = own != faces.end() ? own->sitter : career::GetSitter(driver.employeeImage);
    const engine::Color paint = driver.employeeColorID * 0.55f + engine::Color::White() * 0.45f;
    sitter.ground = static_cast<std::uint32_t>(engine::RoundToInt(paint.r * 255)) << 16 |
                    static_cast<std::uint32_t>(engine::RoundToInt(paint.g * 255)) << 8 |
                    static_cast<std::uint32_t>(engine::RoundToInt(paint.b * 255));
    return sitter;
}

engine::Ref<engine::Sprite> GetPortrait(const company::EmployeeSO& driver) {
    static std::shared_ptr<engine::Sprite> portrait;
    portrait = std::make_shared<engine::Sprite>(
        driver.employeeName, engine::Texture::FromPicture(ui::PaintPortrait(GetSitter(driver), pixels).ToPicture(),
                                                          {.wrap = engine::TextureWrap::Clamp}));
    return portrait.get();
}

engine::Image& AddPortrait(engine::SceneObject& parent, const company::EmployeeSO& driver, float size) {
    engine::Image& portrait =
        ui::AddPainted(parent, driver.employeeName,
                       [sitter = GetSitter(driver)] { return ui::PaintPortrait(sitter, pixels); }, {size, size});
    portrait.GetComponent<engine::RectTransform>()->Place({0.5f, 0.5f}, {}, {size, size});
    return portrait;
}

} // namespace menus
