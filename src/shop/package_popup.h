// The special offers, with one page each: the super pass and two packages.
#pragma once

#include <string>
#include <vector>

#include "data/tables/product_script.h"
#include "lobby/paged_popup.h"

// Base of the offers' pages. It calls its virtual methods at fixed moments, and a page overrides
// those in which it differs.
class IPackageProduct : public engine::Component {
  COMPONENT(IPackageProduct, engine::Component)

  virtual void SetAwakeData();
  // Runs each time the page is enabled, so it holds what a purchase can change.
  virtual void SetEnableData();
  // Empty for offers without a fixed period.
  virtual std::string GetEventPeriod() const { return ""; }
  virtual bool IsAlreadyBuyPackage() const;  // whether the offer no longer applies to the player

  // Used by the base versions of SetAwakeData and SetEnableData; a page that calls either needs
  // the matching text.
  engine::Ref<engine::Text> Price, BuyCount;
  FIELDS(Price, BuyCount)

  void onCreated() override { SetAwakeData(); }
  void onEnabled() override { SetEnableData(); }

 private:
  // Selects the row of the product table from which the base methods take price and purchase
  // state.
  virtual ProductScript::Kind kind() const { return ProductScript::package_starter; }
};

// Replaces both Set methods without calling the base ones, so it leaves Price and BuyCount alone.
class SuperPassPackage : public IPackageProduct {
  COMPONENT(SuperPassPackage, IPackageProduct)

  void SetAwakeData() override {}
  void SetEnableData() override;
  bool IsAlreadyBuyPackage() const override;

  engine::Ref<engine::Text> DetailSuperPassRepurchase;
  FIELDS(DetailSuperPassRepurchase)

 private:
  ProductScript::Kind kind() const override { return ProductScript::SuperPass; }
};

// Needs nothing of its own, since the default kind is already the starter package.
class PackageStart : public IPackageProduct {
  COMPONENT(PackageStart, IPackageProduct)
};

// Adds a description with the offer's period to the usual price and count.
class PackageWedding : public IPackageProduct {
  COMPONENT(PackageWedding, IPackageProduct)

  void SetAwakeData() override;
  std::string GetEventPeriod() const override;

  engine::Ref<engine::Text> Desc;
  FIELDS(Desc)

 private:
  ProductScript::Kind kind() const override { return ProductScript::package_wedding; }
};

class PackagePopup : public PagedPopup {
  COMPONENT(PackagePopup, PagedPopup)
  static constexpr int indexSuperpass = 0, indexStarter = 1, indexWedding = 2;

  static engine::Ref<PackagePopup> find();  // nullptr outside the lobby

  void Show();  // opens the page that was chosen last; the first time, the first offer that still applies
  // The action is stored only after the popup has been opened.
  void ShowWithCloseAction(Action action);
  void OnClickBanner(int index);
  void OnClickWithdrawal();
  void WithdrawalClose();
  OPERATIONS(OnClickBanner, OnClickWithdrawal, WithdrawalClose)

  std::vector<engine::Ref<IPackageProduct>> PackagePanel;
  // Must have the same order as PackagePanel, because one index selects both the page and its
  // button.
  std::vector<engine::Ref<engine::CanvasGroup>> PackageBannerButtons;
  GameObject WithdrawalPanel;
  engine::Ref<engine::Text> WithdrawalText;
  FIELDS(PackagePanel, PackageBannerButtons, WithdrawalPanel, WithdrawalText)

  void onCreated() override;

 private:
  // Chooses the first page, in the order of PackagePanel, whose offer still applies.
  void SetFirstPage();

  // Index into PackagePanel; -1 means that no page has been chosen yet.
  int selectedPage = -1;
};
