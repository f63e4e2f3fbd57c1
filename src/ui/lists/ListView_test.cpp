/*
 * Runs whole builds of ListViewController on a test screen and judges them mainly by the names of
 * the objects in the row. The fixture writes small templates to a folder and mounts it, so views
 * can come from a prefab at hand or from a loaded address. A gate on the asset loader lets a test
 * choose when a load ends, and so check the order of the views and a row destroyed meanwhile.
 * Build awaits the task, so an exception from a view reaches the test.
 */
#include "ui/lists/ListView.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "core/services/Testing.h"
#include "engine/content/Content.h"
#include "engine/content/Testing.h"
#include "engine/system/Testing.h"
#include "engine/types/Describe.h"
#include "ui/lists/Testing.h"

namespace vantor {

using namespace engine;

struct Offer : IListItemModel {
  explicit Offer(std::string id) : id(std::move(id)) {}
  const std::string& Id() const override { return id; }
  std::string id;
};

class OfferView : public ListItemView<Offer, int> {
 public:
  static void Describe(TypeBuilder& type) { type.Class<OfferView>("Test.OfferView").Base<AListItemView>(); }
  // Counts the call before it throws, so the id "broken" fails in the middle of a build, after the
  // base has taken the model.
  Task<> Initialize(Ptr<Offer> model) override {
    co_await ListItemView::Initialize(model);
    ++builds;
    if (model->id == "broken") throw InvalidOperationError("A broken offer");
  }
  void Dispose() override { ++disposals; }
  // Kept per view: 2 means that the same object was initialized again, where a new one would stand
  // at 1.
  int builds = 0;
  static inline int disposals = 0;
};

class OfferTemplates : public Shared, public IService, public ITemplatedViews {
 public:
  static void Describe(TypeBuilder& type) { type.Class<OfferTemplates>().Base<IService>(); }
  Task<ServiceInitializationResponse> AsyncInit() override {
    return Task<ServiceInitializationResponse>::From(ServiceInitializationResponse::Success);
  }
  void ResetService() override {}
  // An empty address means that the service has no template for the id.
  std::string PrefabAddressOf(const std::string& id) const override { return id == "big" ? "Big" : ""; }
};

namespace {

using Offers = ListViewController<Offer, OfferView, int>;

struct ListViewTest : testing::Test {
  ListViewTest() {
    // The templates name the component by its text, so the type is registered before they are
    // read.
    TypeRegistry::Current().Add<OfferView>();
    for (const char* name : {"Small", "Big"}) {
      std::ofstream(folder / (std::string(name) + ".template.json"))
          << R"({"name": ")" << name << R"(", "rect": {}, "components": [{"type": "Test.OfferView"}]})";
    }
    // Exists as a file but holds no OfferView, so it can't provide the view that the list needs.
    std::ofstream(folder / "Plain.template.json") << R"({"name": "Plain", "rect": {}})";
    Content::Current().Mount(folder);
    card = Ref(&test.MakeCard({100, 100})->Add<OfferView>());
    row = Ref(&test.AddRect("Row", {0, 0, 400, 100}));
  }

  static std::vector<Ptr<Offer>> Models(const std::vector<std::string>& ids) {
    std::vector<Ptr<Offer>> models;
    for (const std::string& id : ids) models.push_back(New<Offer>(id));
    return models;
  }
  void Build(const std::vector<std::string>& ids) {
    test.Await(list->Initialize({.models = Models(ids), .payload = 7, .container = row, .defaultPrefab = card}));
    test.Frames();
  }
  // Reads the children of the row instead of the list's own views, so an object left behind would
  // show up too.
  std::string Shown() const {
    std::string text;
    for (const Transform* child : row->Children()) text += child->Name() + " ";
    return text;
  }

  const TestFolder folder;
  TestList test;
  Ref<OfferView> card;
  Ref<RectTransform> row;
  // Declared last, so it's destroyed before the screen and the folder.
  const Ptr<Offers> list = New<Offers>();
};

TEST_F(ListViewTest, KeepsTheViewsOfModelsThatStay) {
  Build({"a", "b", "c"});
  EXPECT_EQ(Shown(), "Card_a Card_b Card_c ");
  const Ref<OfferView> c = list->Views()[2];
  OfferView::disposals = 0;
  Build({"c", "a", "d"});
  EXPECT_EQ(Shown(), "Card_c Card_a Card_d ");
  // Once in a, b, c and once in c, a, d, both times by the object that was third at first.
  EXPECT_EQ(c->builds, 2);
  EXPECT_EQ(c->Payload(), 7);
  EXPECT_EQ(list->Views().size(), 3u);
  // An id with a path after it still leads to the view of c, but "xc", which merely ends in c,
  // finds nothing.
  EXPECT_EQ(list->GetRectTransform("c/price"), c->RectTransform());
  EXPECT_FALSE(list->HasMatch("b"));
  EXPECT_FALSE(list->GetRectTransform("xc"));

  // Ids that begin alike must not be mistaken for each other when the order is reversed.
  Build({"c1", "c", "c10"});
  Build({"c10", "c", "c1"});
  EXPECT_EQ(Shown(), "Card_c10 Card_c Card_c1 ");

  Build({"e", "e"});
  EXPECT_TRUE(test.Logged("Duplicate id e in list", LogKind::Error));
  Build({});
  EXPECT_EQ(Shown(), "");
  list->Dispose();
  Build({"a"});
  EXPECT_EQ(Shown(), "Card_a ");
}

TEST_F(ListViewTest, FindsATemplateForEachModel) {
  Serve<OfferTemplates>(test);
  const Ptr<HeldLoads> gate = New<HeldLoads>();
  AssetLoader::Current().SetGate(gate);
  // The sources by model: a has an address of its own, b gets "Big" through its view id, c falls
  // to the default address, which has no file, and then to the card, and d has a template without
  // the view and ends with the card too.
  const Task<> build =
      list->Initialize({.models = Models({"a", "b", "c", "d"}),
                        .container = row,
                        .prefabAddressGetter =
                            [](const Offer& offer) {
                              return offer.id == "a" ? "Small" : offer.id == "d" ? "Plain" : "";
                            },
                        .viewIdGetter = [](const Offer& offer) { return offer.id == "b" ? "big" : "?"; },
                        .defaultPrefabAddress = "Nowhere",
                        .defaultPrefab = card});
  // The loads end in the reverse order of the models a to d, so the row is right only if places
  // come from the models and not from the time of arrival.
  for (const char* address : {"Nowhere", "Plain", "Big", "Small"}) {
    gate->Release(address);
    test.Frames(2);
  }
  test.Await(build);
  EXPECT_EQ(Shown(), "Small_a Big_b Card_c Card_d ");
  EXPECT_TRUE(test.Logged("Load prefab is null: Plain", LogKind::Error));
  EXPECT_TRUE(test.Logged("Load prefab is null: Nowhere", LogKind::Error));

  // The getter yields no prefab and there is no default, which is logged with the id and doesn't
  // fail the task.
  test.Await(
      list->Initialize({.models = Models({"x"}), .container = row, .prefabGetter = [](Ptr<Offer>, Ref<SceneObject>) {
                          return Task<Ref<OfferView>>::From();
                        }}));
  EXPECT_TRUE(test.Logged("No prefab found for model with id x", LogKind::Error));
  // A missing container, or no source of prefabs at all, is an error of the caller and throws.
  EXPECT_THROW(list->Initialize({.defaultPrefab = card}).Forget(), ArgumentError);
  EXPECT_THROW(list->Initialize({.container = row}).Forget(), ArgumentError);
}

TEST_F(ListViewTest, WhoLeavesWhileItLoadsHearsOfNoError) {
  const Ptr<HeldLoads> gate = New<HeldLoads>();
  AssetLoader::Current().SetGate(gate);
  const auto build = [&] {
    return list->Initialize({.models = Models({"a"}), .container = row, .defaultPrefabAddress = "Small"});
  };
  // The second build begins while the load of the first is still held. Both must end normally
  // after the row is gone.
  const Task<> first = build(), second = build();
  Destroy(Ref(&row->Owner()));
  test.Frames();
  gate->Release("Small");
  test.Await(first);
  test.Await(second);
  // Without its first letter the word matches messages with "prefab" and "Prefab" alike.
  EXPECT_FALSE(test.Logged("refab"));
}

TEST_F(ListViewTest, AFailedBuildLetsTheNextOneBegin) {
  // The broken model comes first, so the exception leaves "a" behind it in the same build. The
  // next build must neither wait for the failed one nor show its remains.
  const Task<> failed = list->Initialize({.models = Models({"broken", "a"}), .container = row, .defaultPrefab = card});
  EXPECT_THROW(test.Await(failed), InvalidOperationError);
  Build({"a", "b"});
  EXPECT_EQ(Shown(), "Card_a Card_b ");
}

}  // namespace
}  // namespace vantor
