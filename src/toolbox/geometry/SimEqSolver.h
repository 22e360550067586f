#pragma once

#include <vector>

namespace MathHelper {

/// Solves as many linear equations as there are unknowns, by elimination with full pivoting. It keeps its storage from
/// one system to the next of the same size.
class SimEqSolver {
public:
    /// One row for each equation: the coefficients, then the right-hand side.
    using Equations = std::vector<std::vector<float>>;

    SimEqSolver() = default;
    explicit SimEqSolver(int numEqs, int numUnknowns = -1) { SetSize(numEqs, numUnknowns); }
    /// Below 0 stands for as many unknowns as equations.
    void SetSize(int numEqs, int numUnknowns = -1);

    /// The unknowns, good until the next call. None when the system is singular, with no tolerance at all, and when its
    /// rows are too short or differ in length.
    const std::vector<float>* Solve(const Equations& m);

private:
    void SetNumRowsColumns(int nr, int nc);
    void Initialise(const Equations& m);
    void FindPivot(int sr);
    void Eliminate(int sr);
    void SubstituteBack();
    /// Through the present order of rows and columns: pivoting moves no numbers.
    float& At(int row, int column) { return _lm[_rm[row] * _nc + _cm[column]]; }

    /// The working copy, row after row.
    std::vector<float> _lm;
    int _nr = 0, _nc = 0;
    /// The order of the rows, that of the columns, and its inverse.
    std::vector<int> _rm, _cm, _cmi;
    /// The pivot's row, column and value.
    int _pr = -1, _pc = -1;
    float _pv = 0;
    /// The solution.
    std::vector<float> _sv;
};

}  // namespace MathHelper
