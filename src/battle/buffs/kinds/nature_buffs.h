// Buffs on what a unit is: its size, its passive buffs, and the lives and last resorts that it has in reserve.
#pragma once

#include "battle/buffs/ibuff.h"

// It grows by Value, a fraction of its size.
class BuffBodyChange : public IBuff {
 public:
  void DoBegin() override;
  void DoEnd() override;
};

// A unit of that race loses the passive buffs of skills, and takes no new ones. Its own come back afterwards.
class PassiveDelBuff : public IBuff {
 public:
  void DoBegin() override;
  void DoEnd() override;

 private:
  virtual Unit::RACE race() const = 0;
};
class BuffHistoryPassiveDel : public PassiveDelBuff {
  Unit::RACE race() const override { return Unit::RACE::HISTORY; }
};
class BuffMythPassiveDel : public PassiveDelBuff {
  Unit::RACE race() const override { return Unit::RACE::MYTHOLOGY; }
};
class BuffLiteraturePassiveDel : public PassiveDelBuff {
  Unit::RACE race() const override { return Unit::RACE::LITERATURE; }
};

// It rises again with Value percent of its hit points.
class BuffRevival : public IBuff {
 public:
  void DoBegin() override;
};

// A team mate does.
class BuffSupportRevival : public IBuff {
 public:
  void DoBegin() override;
};

// A hit that takes it to Value percent or below brings it another buff.
class BuffHpUnderGet : public IBuff {
 public:
  void DoBegin() override;
};
