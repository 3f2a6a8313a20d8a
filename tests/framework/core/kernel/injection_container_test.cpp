#include "framework/core/kernel/injection_container.h"

#include <gtest/gtest.h>

namespace Ostrel::Core {
namespace {

struct IEngine {
  virtual ~IEngine() = default;
  virtual std::string Name() const = 0;
};
struct IWheels {
  virtual ~IWheels() = default;
  int Count = 4;
};
// Implements two interfaces, so a pointer to one of them may differ from the pointer to the object.
struct Motor : IWheels, IEngine {
  std::string Name() const override { return "motor"; }
};
struct SpareMotor : IEngine {
  std::string Name() const override { return "spare"; }
};
struct Car {
  using Parameters = Core::Parameters<IEngine, IWheels>;
  Car(std::shared_ptr<IEngine> engine, std::shared_ptr<IWheels> wheels)
      : Engine(std::move(engine)), Wheels(std::move(wheels)) {}
  std::shared_ptr<IEngine> Engine;
  std::shared_ptr<IWheels> Wheels;
};
struct Van : Car {
  using Car::Car;
};

TEST(InjectionContainer, SharesOneObjectBetweenItsContracts) {
  InjectionContainer container;
  container.BindToAsSingle<IEngine, IWheels, Motor, Motor>();
  const auto motor = container.Resolve<Motor>();
  EXPECT_EQ(container.Resolve<IEngine>().get(), motor.get());
  EXPECT_EQ(container.Resolve<IWheels>().get(), motor.get());
  EXPECT_EQ(container.Resolve<IEngine>()->Name(), "motor");
  EXPECT_EQ(container.Resolve<IWheels>()->Count, 4);
}

TEST(InjectionContainer, CreatesTransientsEachTimeAndPrefersTargetBindings) {
  InjectionContainer container;
  container.BindToAsSingle<IEngine, IWheels, Motor>();
  container.BindToWhenInjectedInto<IEngine, SpareMotor, Van>();
  container.BindAsTransient<Car>();
  container.BindAsTransient<Van>();

  const auto car = container.Resolve<Car>();
  const auto van = container.Resolve<Van>();
  EXPECT_NE(car, container.Resolve<Car>());
  EXPECT_EQ(car->Engine->Name(), "motor");
  EXPECT_EQ(van->Engine->Name(), "spare");
  EXPECT_EQ(van->Engine, container.Resolve<Van>()->Engine)
      << "all objects of one binding share the engine";
  EXPECT_EQ(van->Wheels, car->Wheels);
}

TEST(InjectionContainer, ListsContractsInBindingOrderWithoutExistingInstances) {
  InjectionContainer container;
  container.BindInstance(std::make_shared<Motor>());
  container.BindToAsSingle<IEngine, SpareMotor>();
  container.BindInstance(std::shared_ptr<SpareMotor>());
  container.BindToWhenInjectedInto<IEngine, Motor, Car>();
  container.BindAsSingle<Car>();
  const std::vector<std::string_view> expected{TypeName<IEngine>(), TypeName<IEngine>(),
                                               TypeName<Car>()};
  EXPECT_EQ(container.GetAllBindTypes(), expected);
  EXPECT_EQ(container.Resolve<SpareMotor>(), nullptr);
}

struct Egg;
struct Hen {
  using Parameters = Core::Parameters<Egg>;
  explicit Hen(std::shared_ptr<Egg>) {}
};
struct Egg {
  using Parameters = Core::Parameters<Hen>;
  explicit Egg(std::shared_ptr<Hen>) {}
};

TEST(InjectionContainer, RejectsMissingAmbiguousAndCircularBindings) {
  InjectionContainer container;
  EXPECT_THROW(container.Resolve<IEngine>(), ContainerException);
  container.BindToAsSingle<IEngine, Motor>();
  container.BindToAsSingle<IEngine, SpareMotor>();
  EXPECT_THROW(container.Resolve<IEngine>(), ContainerException);
  container.BindAsSingle<Hen>();
  container.BindAsSingle<Egg>();
  EXPECT_THROW(container.Resolve<Hen>(), ContainerException);
  EXPECT_THROW(container.Resolve<Hen>(), ContainerException)
      << "the failed attempt must not change the container";
}

struct Driver : IOstrelInject {
  void OstrelInject(IContainer& container) override { Engine = container.Resolve<IEngine>(); }
  std::shared_ptr<IEngine> Engine;
};

TEST(InjectionContainer, FillsMarkedMembers) {
  InjectionContainer container;
  container.BindToAsSingle<IEngine, Motor>();
  Driver driver;
  container.Inject(driver);
  EXPECT_EQ(driver.Engine, container.Resolve<IEngine>());
}

struct First {
  ~First() { Gone->push_back("first"); }
  static inline std::vector<std::string>* Gone = nullptr;
};
struct Second {
  ~Second() { First::Gone->push_back("second"); }
};

TEST(InjectionContainer, DestroysObjectsInReverseOrder) {
  std::vector<std::string> gone;
  First::Gone = &gone;
  {
    InjectionContainer container;
    container.BindAsSingle<Second>();
    container.BindAsSingle<First>();
    container.Resolve<First>();
    container.Resolve<Second>();
  }
  EXPECT_EQ(gone, (std::vector<std::string>{"second", "first"}));
}

}  // namespace
}  // namespace Ostrel::Core
