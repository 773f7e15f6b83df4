// The shop: balls are opened on the left (relay_station_view.cpp), beside today's hero (relay_station_purchase.cpp) and
// the products (relay_station_products.cpp). The last two share one panel for their details.
#pragma once

#include <string>
#include <vector>

#include "core/base/game_object.h"
#include "core/tables/table.h"
#include "rewards/popup_reward.h"

class BallDirecting;
class HeroFace;
class ProductInfo;
class ProductScript;
class RelayStationTodayHero;
class RewardHistory;
struct BallOpen;

class RelayStationView : public engine::Component {
  COMPONENT(RelayStationView, engine::Component)
  using ProductInfo = ::ProductInfo;
  enum class BallKind { None = -1, Normal = 0, Super = 1 };
  static constexpr int AUTO_OPEN_COUNT_MAX = 99;

  struct InitData {
    // Opens the details of the super pass, or of the first pack with a first-purchase bonus.
    bool isSuperpassBuy = false, isFirstBuy = false;
    FIELDS(isSuperpassBuy, isFirstBuy)
  };
  static std::string BuildInitData(bool isSuperpassBuy, bool isFirstBuy);

  void OnClickNormalBall() { choose(BallKind::Normal); }
  void OnClickSuperBall() { choose(BallKind::Super); }
  void OnClickIncBallOpenCount();
  void OnClickDecBallOpenCount();
  void OnClickAutoOpen();
  void OnClickOpen();
  void OnClickDropInfo();

  void OnClickProduct(const std::string& code);
  void OnClickSuperpass();
  void OnClickBuyCancel();
  void OnClickWithdrawal();
  void OnClickWithdrawalClose();

  void OnclickTodayHero();
  void OnClickBuyTodayHero();
  void OnClickPurchaseForTodayHero();  // buys only the hero, after a question
  void OnClickHeroTopRank();
  OPERATIONS(OnClickNormalBall, OnClickSuperBall, OnClickIncBallOpenCount, OnClickDecBallOpenCount, OnClickAutoOpen,
             OnClickOpen, OnClickDropInfo, OnClickSuperpass, OnClickBuyCancel, OnClickWithdrawal,
             OnClickWithdrawalClose, resetDetailPanel, OnClickBuyTodayHero, OnClickPurchaseForTodayHero,
             OnClickHeroTopRank)

  GameObject SelectUIGroup, ShopGroup, BallEmpty, BallNormal, BallSuper, BallOpenEffect;
  GameObject NormalBallButton, SuperBallButton;
  engine::Ref<engine::Animator> BallContainer;
  engine::Ref<engine::Text> AutoText;
  engine::Ref<engine::Button> OpenButton, MinusButton, PlusButton, AutoButton;
  engine::Ref<engine::Image> SuperballPiece;
  engine::Ref<engine::Sprite> SuperballPiece1, SuperballPiece2, SuperballPiece3;
  engine::Ref<BallDirecting> BallDirectingGroup;
  engine::Ref<RewardHistory> rewardHistory;

  GameObject ProductPrototype, ProductGroup;
  engine::Ref<engine::ScrollView> ProductScrollView;
  engine::Ref<engine::Text> SuperpassName, SuperpassPrice, SuperpassValidationDay;
  GameObject ProductDetail, DetailPanel, DetailProduct, DetailSuperPass, WithdrawalPanel;
  engine::Ref<engine::Image> DetailProductImage;
  engine::Ref<engine::Text> TitleText, DetailPriceText, DetailProductRewardText, DetailSuperPassPeriod,
      DetailSuperPassRepurchase, WithdrawalText;

  engine::Ref<RelayStationTodayHero> TodayHero;
  GameObject TodayHeroDetailPanel, TodayHeroSkinFace, TodayHeroSkinListConetnt;
  engine::Ref<engine::Text> TodayHeroTopRank, TodayHeroAllPrice;
  engine::Ref<engine::Button> TodayHeroBuyButton;
  FIELDS(SelectUIGroup, ShopGroup, BallEmpty, BallNormal, BallSuper, BallOpenEffect, NormalBallButton, SuperBallButton,
         BallContainer, AutoText, OpenButton, MinusButton, PlusButton, AutoButton, SuperballPiece, SuperballPiece1,
         SuperballPiece2, SuperballPiece3, BallDirectingGroup, rewardHistory, ProductPrototype, ProductGroup,
         ProductScrollView, SuperpassName, SuperpassPrice, SuperpassValidationDay, ProductDetail, DetailPanel,
         DetailProduct, DetailSuperPass, WithdrawalPanel, DetailProductImage, TitleText, DetailPriceText,
         DetailProductRewardText, DetailSuperPassPeriod, DetailSuperPassRepurchase, WithdrawalText, TodayHero,
         TodayHeroDetailPanel, TodayHeroSkinFace, TodayHeroSkinListConetnt, TodayHeroTopRank, TodayHeroAllPrice,
         TodayHeroBuyButton)

  void onCreated() override;
  void onEnabled() override;
  void onDisabled() override;

 private:
  void choose(BallKind kind);
  int ballsHeld() const;
  void setCount(int count);
  void showBallsHeld();
  void playSelection();
  void playEnter();
  void requestBall(void (RelayStationView::*answered)(const BallOpen&));
  void firstBallCame(const BallOpen& reply);
  void nextBallCame(const BallOpen& reply);
  void setDirectionItem(const BallOpen& reply);
  engine::Sequence presentBall();
  void showCards(bool isCounting);
  void ReOpen();
  void resetView();
  void setSuperballPiece();

  void InitAction(const std::string& data);
  void initProducts();
  void updateProducts();
  void UpdateSuperPass();
  void showDetail(std::initializer_list<GameObject> parts);
  void resetDetailPanel();

  void showFace(std::size_t entry);
  void OnClickTodayHeroFace(HeroFace& face, std::size_t entry);
  int calculrationTodayHeroPrice() const;
  void showTotal();
  void purchaseForTodayHero(int heroId, const std::string& skinIds);

  BallKind ballKind = BallKind::None;
  int autoOpenCount = 1;    // number of balls to open in a row
  bool isAutoOpen = false;  // whether all balls that the player has are opened
  PopupReward::Rewards BallDirectionItemList;
  engine::Ref<PopupReward> rewardPopup;

  std::vector<engine::Ref<ProductInfo>> productInfoList;
  TableRow<ProductScript> selectedProduct;
  std::vector<bool> heroFaceSelected;  // by index of TodayHero's entries
};

// A pack of super balls in the shop.
class ProductInfo : public engine::Component {
  COMPONENT(ProductInfo, engine::Component)

  void init(const TableRow<ProductScript>& script);
  void UpdateData();

  engine::Ref<engine::Image> ProductImage;
  GameObject First;
  engine::Ref<engine::Text> Count, PriceText;
  FIELDS(ProductImage, First, Count, PriceText)

 private:
  TableRow<ProductScript> productScript;
};
