#include "engine/core/Log.h"
#include "game/foundation/container/ContainerImpl.h"

#include <gmock/gmock.h>

using namespace engine;
using namespace foundation;

namespace container_tests {

std::string story;

struct IShop {
    virtual ~IShop() = default;
    virtual int GetPrice() const = 0;
};

struct Menu : Object, IShop {
    int price = 0;

    explicit Menu(int p) : price(p) {}

    int GetPrice() const override { return price; }
};

struct Camera : Object {
    ~Camera() override { story += "deleted "; }
};

std::unique_ptr<ContainerImpl> Make(ComponentSetImpl& services) {
    return std::make_unique<ContainerImpl>(services.TakeComponents(), services.TakeInternalComponents(),
                                           services.TakeInterfaces());
}

std::string MessageOf(const std::function<void()>& call) {
    try {
        call();
    } catch (const std::exception& error) {
        return error.what();
    }
    return "";
}

TEST(ContainerTest, ResolvesTypesAndTheirInterfaces) {
    Menu first(1);
    Menu second(2);
    ComponentSetImpl services;
    services.RegisterSingleton(&first).RegisterSingleton(&second).RegisterInterface<IShop, Menu>();
    const LogRecorder log;
    const std::unique_ptr<ContainerImpl> container = Make(services);
    EXPECT_TRUE(log.Contains("DI Container Instance Created 1 0 0"));
    EXPECT_TRUE(services.TakeComponents().empty());

    ASSERT_EQ(ContainerImpl::GetInstance(), Ref<ContainerImpl>(container.get()));
    EXPECT_EQ(container->Resolve<Menu>(), Ref<Menu>(&second));
    EXPECT_EQ(container->Resolve<IShop>()->GetPrice(), 2);
    EXPECT_TRUE(container->IsRegistered<IShop>());
    EXPECT_FALSE(container->IsRegistered<Camera>());
    EXPECT_EQ(MessageOf([&] { container->Resolve<Camera>(); }),
              "Component of type container_tests.Camera is not registered.");
}

TEST(ContainerTest, SaysWhatIsMissingOrWrong) {
    ComponentSetImpl services;
    EXPECT_THROW(services.RegisterSingleton<Menu>(nullptr), std::invalid_argument);

    Camera camera;
    services.AddServiceInfo(TypeId::Create<Menu>(), &camera);
    services.RegisterInterface<Object, Camera>();
    const std::unique_ptr<ContainerImpl> container = Make(services);
    EXPECT_THROW(container->Resolve<Menu>(), std::bad_cast);
    EXPECT_EQ(MessageOf([&] { container->Resolve<Object>(); }),
              "Component of type container_tests.Camera is not registered.");
}

TEST(ContainerTest, MakesItsOwnServicesWhenTheyAreAskedFor) {
    story.clear();
    const auto describe = [](std::string name) {
        return InternalComponentData{.Size = 8,
                                     .Constructor =
                                         [name](ContainerImpl&) {
                                             story += name + " made ";
                                             return std::make_unique<Camera>();
                                         },
                                     .Destructor =
                                         [name](Object&) {
                                             story += name + " closed ";
                                             throw std::runtime_error("stuck");
                                         }};
    };
    ContainerImpl container(
        {}, {{TypeId::Create<Camera>(), describe("camera")}, {TypeId::Create<Menu>(), describe("menu")}}, {});
    EXPECT_EQ(container.Resolve<Camera>(), container.Resolve<Camera>());
    container.Dispose();
    container.Dispose();
    EXPECT_EQ(story, "camera made camera closed deleted ");
}

TEST(ContainerTest, OneLivesAtATime) {
    Menu menu(1);
    ComponentSetImpl services;
    services.RegisterSingleton(&menu);
    const std::unique_ptr<ContainerImpl> container = Make(services);

    services.RegisterSingleton(&menu);
    const std::unique_ptr<ContainerImpl> tooEarly = Make(services);
    EXPECT_FALSE(tooEarly->IsRegistered<Menu>());
    tooEarly->Dispose();
    EXPECT_EQ(ContainerImpl::GetInstance(), Ref<ContainerImpl>(container.get()));

    container->Dispose();
    EXPECT_FALSE(ContainerImpl::GetInstance());
    EXPECT_EQ(container->Resolve<Menu>(), Ref<Menu>(&menu));

    services.RegisterSingleton(&menu);
    const std::unique_ptr<ContainerImpl> next = Make(services);
    EXPECT_TRUE(ContainerImpl::GetInstance()->IsRegistered<Menu>());
}

} // namespace container_tests
