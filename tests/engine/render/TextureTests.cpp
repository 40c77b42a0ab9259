#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/render/Material.h"
#include "engine/render/Mips.h"
#include "engine/render/Texture.h"

#include <gtest/gtest.h>

#include <thread>

namespace engine {
namespace {

// Every pixel another one, and none the same when turned over.
Picture MakeSample() {
    Picture picture = Picture::Filled(12, 7, Color::White());
    for (int y = 0; y < picture.height; ++y) {
        for (int x = 0; x < picture.width; ++x) {
            picture.SetPixel(x, y, {static_cast<float>(x) / 12, static_cast<float>(y) / 7, 0.5f, x % 2 ? 1.0f : 0.4f});
        }
    }
    return picture;
}

TEST(PictureTest, SurvivesFilesAndTheGraphicsCard) {
    const Picture picture = MakeSample();
    const std::filesystem::path file = Files::GetDataFolder() / "sample.png";
    ASSERT_TRUE(picture.SavePng(file));
    EXPECT_EQ(Picture::FromFile(file).rgba, picture.rgba);
    for (const bool isSrgb : {false, true}) {
        EXPECT_EQ(Texture::FromPicture(picture, {.isSrgb = isSrgb})->Read().rgba, picture.rgba);
    }

    Picture plain;
    ASSERT_TRUE(Picture::TryDecode(Picture::Filled(16, 16, {0.2f, 0.6f, 0.4f, 1}).EncodeJpeg(), plain));
    EXPECT_NEAR(plain.GetPixel(8, 8).g, 0.6f, 0.02f);
    const std::vector<std::uint8_t> png = picture.EncodePng();
    EXPECT_FALSE(Picture::TryDecode(std::span(png).first(png.size() / 2), plain));
    EXPECT_EQ(plain.width, 16); // as it was
    EXPECT_THROW(Picture().EncodePng(), std::invalid_argument);
    EXPECT_THROW(Picture().EncodeJpeg(), std::invalid_argument);
}

TEST(PictureTest, AnUnreadableOneIsLoggedOnceAndReplaced) {
    const std::filesystem::path file = Files::GetDataFolder() / "broken.png";
    std::string error;
    ASSERT_TRUE(Files::WriteSafely(file, "\x89PNG but no more", error));
    LogRecorder log;
    EXPECT_GT(Picture::FromFile(file).width, 0);
    EXPECT_GT(Picture::FromFile(file).width, 0);
    EXPECT_EQ(log.CountErrors(), 1);
    EXPECT_TRUE(log.Contains("broken.png"));
}

TEST(TextureTest, TakesWholeRowsOnAnyThreadAndRefusesOthers) {
    std::shared_ptr<Texture> texture;
    std::thread([&] {
        texture = Texture::FromPicture(Picture::Filled(4, 4, Color::White()));
        const std::vector<std::uint32_t> row(4, 0xFF0000FF);
        texture->UploadRaw(std::as_bytes(std::span(row)), 0, 1);
    }).join();
    const Picture picture = texture->Read();
    EXPECT_EQ(picture.GetPixel(3, 1), (Color{1, 0, 0, 1}));
    EXPECT_EQ(picture.GetPixel(3, 2), Color::White());
    EXPECT_THROW(texture->Upload(Picture::Filled(4, 5, Color::White())), std::invalid_argument);
    EXPECT_THROW(texture->Upload(Picture::Filled(4, 4, Color::White()), 1), std::invalid_argument);
    EXPECT_THROW(Texture::Create(0, 4, {}), std::invalid_argument);
}

TEST(TextureTest, LivesAsLongAsAValueNamesIt) {
    const std::size_t before = Texture::GetTotalMemory();
    ShaderGlobals::Get().SetTexture("_Published", Texture::FromPicture(MakeSample()));
    EXPECT_EQ(ShaderGlobals::Get().GetTexture("_Published")->Read().rgba, MakeSample().rgba);
    EXPECT_GT(Texture::GetTotalMemory(), before);
    ShaderGlobals::Get().Remove("_Published");
    EXPECT_EQ(Texture::GetTotalMemory(), before);
}

TEST(MipsTest, AreAveragesDownToOnePixel) {
    Picture picture = Picture::Filled(5, 2, Color::Black());
    picture.SetPixel(0, 0, Color::White());
    const std::vector<Picture> mips = MakeMips(picture);
    ASSERT_EQ(mips.size(), 2u);
    EXPECT_EQ(mips[0].width, 2);
    EXPECT_EQ(mips[0].height, 1);
    EXPECT_NEAR(mips[0].GetPixel(0, 0).r, 0.25f, 0.01f);
    EXPECT_NEAR(mips[1].GetPixel(0, 0).r, 0.125f, 0.01f);
}

TEST(MipsTest, OfLeavesKeepAsMuchSolidAsThePictureHas) {
    Picture leaves = Picture::Filled(64, 64, {0.2f, 0.8f, 0.1f, 0});
    for (int i = 0; i < 64 * 64; i += 3) { // one pixel in three, so that averages fall below a half
        leaves.SetPixel(i % 64, i / 64, {0.2f, 0.8f, 0.1f, 1});
    }
    const std::vector<Picture> mips = MakeCutoutMips(leaves);
    ASSERT_EQ(mips.size(), 6u);
    EXPECT_EQ(mips.back().width, 1);
    for (std::size_t level = 0; level < 3; ++level) {
        const Picture& mip = mips[level];
        int solid = 0;
        for (std::size_t i = 3; i < mip.rgba.size(); i += 4) {
            solid += mip.rgba[i] >= 128;
        }
        EXPECT_GE(solid, mip.width * mip.height / 4) << "level " << level + 1;
        EXPECT_NEAR(mip.GetPixel(1, 1).g, 0.8f, 0.02f) << "the holes' colour stays out";
    }
}

} // namespace
} // namespace engine
