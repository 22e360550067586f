#include "toolbox/geometry/SimEqSolver.h"

#include <algorithm>
#include <cmath>
#include <numeric>
#include <utility>

namespace MathHelper {

void SimEqSolver::SetSize(int numEqs, int numUnknowns) {
    const int rows = std::max(numEqs, 0);
    SetNumRowsColumns(rows, (numUnknowns < 0 ? rows : numUnknowns) + 1);
}

void SimEqSolver::SetNumRowsColumns(int nr, int nc) {
    if (nr == _nr && nc == _nc) return;
    _nr = nr;
    _nc = nc;
    _lm.assign(nr * nc, 0);
    _rm.assign(nr, 0);
    _cm.assign(nc, 0);
    _cmi.assign(nc, 0);
    _sv.assign(nr, 0);
}

const std::vector<float>* SimEqSolver::Solve(const Equations& m) {
    const auto fits = [&](const std::vector<float>& row) { return row.size() > m.size() && row.size() == m[0].size(); };
    if (!std::ranges::all_of(m, fits)) return nullptr;

    Initialise(m);
    for (int sr = 0; sr < _nr; ++sr) {
        FindPivot(sr);
        if (_pv == 0) return nullptr;
        std::swap(_rm[sr], _rm[_pr]);
        std::swap(_cm[sr], _cm[_pc]);
        Eliminate(sr);
    }
    SubstituteBack();

    for (int j = 0; j < _nc; ++j) _cmi[_cm[j]] = j;
    for (int j = 0; j < _nr; ++j) _sv[j] = At(_cmi[j], _nc - 1);
    return &_sv;
}

void SimEqSolver::Initialise(const Equations& m) {
    SetNumRowsColumns(static_cast<int>(m.size()), m.empty() ? 1 : static_cast<int>(m[0].size()));
    for (int row = 0; row < _nr; ++row) std::ranges::copy(m[row], _lm.begin() + row * _nc);
    std::iota(_rm.begin(), _rm.end(), 0);
    std::iota(_cm.begin(), _cm.end(), 0);
    _pr = _pc = -1;
    _pv = 0;
}

void SimEqSolver::FindPivot(int sr) {
    _pr = _pc = -1;
    _pv = 0;
    for (int row = sr; row < _nr; ++row) {
        for (int column = sr; column < _nr; ++column) {
            if (std::abs(At(row, column)) > std::abs(_pv)) {
                _pr = row;
                _pc = column;
                _pv = At(row, column);
            }
        }
    }
}

void SimEqSolver::Eliminate(int sr) {
    At(sr, sr) = 1;
    for (int column = sr + 1; column < _nc; ++column) At(sr, column) /= _pv;
    for (int row = sr + 1; row < _nr; ++row) {
        const float factor = std::exchange(At(row, sr), 0.0f);
        if (factor == 0) continue;
        for (int column = sr + 1; column < _nc; ++column) At(row, column) -= factor * At(sr, column);
    }
}

void SimEqSolver::SubstituteBack() {
    for (int known = _nr - 1; known > 0; --known) {
        for (int row = 0; row < known; ++row) {
            const float factor = std::exchange(At(row, known), 0.0f);
            if (factor != 0) At(row, _nc - 1) -= factor * At(known, _nc - 1);
        }
    }
}

}  // namespace MathHelper
