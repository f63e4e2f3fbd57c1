#pragma once

#include <algorithm>
#include <cmath>

namespace vantor {

// Parts a whole amount into pieces as even as whole numbers allow: 10 in 4 pieces are 2, 3, 2, 3.
class AmountDistributor {
 public:
  AmountDistributor(int totalAmount, int piecesCount)
      : _amountInEntity(static_cast<float>(totalAmount) / static_cast<float>(std::max(piecesCount, 1))),
        _amountLeft(totalAmount),
        _piecesLeft(std::max(piecesCount, 1)) {}

  // The next piece; the last one is all that is left, and there is nothing after it.
  int Take() {
    if (_piecesLeft == 0) return 0;
    int piece = _amountLeft;
    if (--_piecesLeft > 0) {
      piece = std::min(static_cast<int>(std::floor(_amountInEntity + _error)), _amountLeft);
      _error += _amountInEntity - static_cast<float>(piece);
    }
    _amountLeft -= piece;
    return piece;
  }

 private:
  float _amountInEntity, _error = 0;
  int _amountLeft, _piecesLeft;
};

}  // namespace vantor
