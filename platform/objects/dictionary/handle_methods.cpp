/*
 * Reads, writes and searches the properties of handle objects for the host language. Each of the
 * three entry points turns prhs[0] into a list of references with objectsIn, which rejects the
 * array if one element is destroyed, and keeps them while it works because property access may run
 * user code. Reads go through ReadValue, which pairs a get with its release, and writes go through
 * setFromArray; both act as the external client. A search uses collect to walk down the tree and
 * matches to test one object, and findHandles puts the hits in a new handle array.
 */
#include "platform/objects/dictionary/handle_methods.h"

#include <algorithm>
#include <limits>
#include <vector>

#include "platform/objects/dictionary/delivery.h"
#include "platform/objects/dictionary/functions.h"
#include "platform/objects/dictionary/handle_values.h"

namespace {

// An array of another kind fails here too unless it is empty, because handleAt gives null for it
// and null counts as destroyed.
std::vector<QBInterfaceRef> objectsIn(const dqArray_tag* handles) {
    std::vector<QBInterfaceRef> objects;
    for (int k = 0; k < dqCount(handles); ++k) {
        if (qbiIsDestroyed(handleAt(handles, k))) throw new GenericException("Invalid handle");
        objects.emplace_back(handleAt(handles, k));
    }
    return objects;
}

QBPropInfo& propertyOf(QBInterface* i, const std::string& name) {
    QBPropInfo* const p = i->getProperty(name.c_str());
    if (!p)
        throw new InvalidPropertyException(name.c_str(), i->getDatabaseClass() ? i->getDatabaseClass()->getName() : "");
    return *p;
}

class ReadValue {  // a value read for the host language; a listener may remove the property meanwhile
public:
    // Members are initialised in declaration order, so hold_ is in place before get runs. On
    // destruction the value is released first and hold_ goes last.
    ReadValue(QBInterface* i, QBPropInfo& p) : hold_(i), i_(i), property_(p), value_(i->get(client(), &p)) {}
    ~ReadValue() { property_.releaseValue(client(), i_, value_); }
    ReadValue(const ReadValue&) = delete;
    ReadValue& operator=(const ReadValue&) = delete;
    const void* get() const { return value_; }
    dqArray_tag* toArray() const {
        dqArray_tag* const a = qbdtConvertToZevra(property_.getDataType(i_), value_);
        return a ? a : dqCreateDoubleMatrix(0, 0, 0);
    }
    static QBDatabaseClient* client() { return QBDatabaseClient::getExternalClient(); }

private:
    InterfaceHold hold_;
    QBInterface* i_;
    QBPropInfo& property_;
    void* value_;
};

template <class Use>
void eachVisible(QBInterface* i, Use use) {
    InterfaceHold hold(i);
    std::vector<QBPropInfo*> all = i->getInstanceProperties();  // copies: a read may add or remove some
    if (QBClass* const c = i->getDatabaseClass())
        all.insert(all.end(), c->getProperties().begin(), c->getProperties().end());
    for (QBPropInfo* p : all)
        if (p->isVisible()) use(*p);
}

// A type without a conversion, or a conversion without a list, gives an empty cell array rather
// than an error.
dqArray_tag* possibleValues(QBInterface* i, QBPropInfo& p) {
    ZevraConversion* const conversion = p.getDataType(i)->getZevraConversion();
    dqArray_tag* const values = conversion ? conversion->getCellArrayOfPossibleValues() : nullptr;
    return values ? values : dqCreateCellMatrix(0, 0);
}

struct Criterion {
    std::string name;
    const dqArray_tag* value;
};

bool matches(QBInterface* i, const Criterion& criterion) {
    try {
        QBPropInfo* const p = i->getProperty(criterion.name.c_str());
        if (!p) return false;
        QBDataType* const type = p->getDataType(i);
        // The criterion is converted anew for each object, since the property's type is asked of
        // the object. Wanted destroys the result on every way out, including an exception from the
        // read or the comparison.
        const struct Wanted {
            QBDataType* type;
            void* value;
            ~Wanted() { qbdtDestroy(type, value); }
        } wanted{type, qbdtConvertFromZevra(type, criterion.value)};
        return type->isEqual(ReadValue(i, *p).get(), wanted.value);
    } catch (Exception* e) {  // an ambiguous name, a value of another kind, no access
        // Exceptions are thrown as pointers, so the handler has to delete this one. The object
        // then simply does not match, and the search goes on.
        delete e;
        return false;
    }
}

// Reading a value may run user code, so each level iterates over a snapshot of references.
void collect(QBInterface* i, double depth, const std::vector<Criterion>& criteria, std::vector<QBInterfaceRef>& found) {
    // Without criteria all_of is true, so each object reached is found. An object is added before
    // its children are visited.
    if (std::ranges::all_of(criteria, [&](const Criterion& c) { return matches(i, c); })) found.emplace_back(i);
    // Written as a negation so that NaN also stops the descent. Depth 0 means the object alone;
    // depth 1 adds its children, which are visited with 0; infinity stays infinite when 1 is
    // subtracted.
    if (!(depth >= 1) || !i->getFirstDown()) return;
    std::vector<QBInterfaceRef> children;
    for (QBInterface* child = i->getFirstDown(); child; child = qbiGetNextSibling(child)) children.emplace_back(child);
    // The check comes just before each visit, because a visit to an earlier child may have
    // destroyed this one. A child that is not user visible hides its whole subtree; the starting
    // objects are not tested for this.
    for (const QBInterfaceRef& child : children)
        if (!qbiIsDestroyed(child.get()) && child.get()->isUserVisible())
            collect(child.get(), depth - 1, criteria, found);
}

}  // namespace

void getHandles(int, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    if (nrhs > 2) dqErrMsg(StandardError::tooManyInputs);
    const auto objects = objectsIn(prhs[0]);
    const int count = int(objects.size());
    if (nrhs == 1) {
        plhs[0] = dqMakeStruct(count, 1, 0, nullptr);
        for (int k = 0; k < count; ++k)
            eachVisible(objects[size_t(k)].get(), [&](QBPropInfo& p) {
                if (p.isExternalGetAccess())
                    dqPutInField(plhs[0], k, p.getName(), ReadValue(objects[size_t(k)].get(), p).toArray());
            });
        return;
    }
    // The name is looked up separately for each object, so objects of different classes can be
    // read in one call.
    const auto read = [&](int k, const dqArray_tag* name) {
        QBInterface* const i = objects[size_t(k)].get();
        return ReadValue(i, propertyOf(i, textOf(name))).toArray();
    };
    const bool manyNames = dqIs(prhs[1], dqCELL);
    // One object with a plain name gives the bare value, whereas a cell holding a single name
    // still gives a 1-by-1 cell.
    if (count == 1 && !manyNames) {
        plhs[0] = read(0, prhs[1]);
        return;
    }
    const int names = manyNames ? dqCount(prhs[1]) : 1;
    plhs[0] = dqCreateCellMatrix(count, names);
    // Cells are filled by column: objects are rows and names are columns. With 3 objects and 2
    // names, the second name of the second object goes to 1 * 3 + 1 = 4.
    for (int n = 0; n < names; ++n)
        for (int k = 0; k < count; ++k)
            dqPutInCell(plhs[0], n * count + k, read(k, manyNames ? dqCellAt(prhs[1], n) : prhs[1]));
}

void setHandles(int, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    const auto objects = objectsIn(prhs[0]);
    if (nrhs <= 2 && objects.size() != 1)
        throw new GenericException("Possible values are listed for one object at a time.");
    if (nrhs == 1) {
        plhs[0] = dqMakeStruct(1, 1, 0, nullptr);
        eachVisible(objects[0].get(), [&](QBPropInfo& p) {
            if (p.isExternalSetAccess()) dqPutInField(plhs[0], 0, p.getName(), possibleValues(objects[0].get(), p));
        });
        return;
    }
    if (nrhs == 2) {
        plhs[0] = possibleValues(objects[0].get(), propertyOf(objects[0].get(), textOf(prhs[1])));
        return;
    }
    // The handles plus complete pairs make an odd count; 4 arguments would leave a name without
    // its value.
    if (nrhs % 2 == 0) dqErrMsg(StandardError::notEnoughInputs);
    // An object receives all its pairs, in argument order, before the next object is touched. An
    // exception ends the loop and leaves the values set so far in place.
    for (const QBInterfaceRef& i : objects)
        for (int k = 1; k < nrhs; k += 2)
            setFromArray(i.get(), &propertyOf(i.get(), textOf(prhs[k])), prhs[k + 1],
                         QBDatabaseClient::getExternalClient());
}

void findHandles(int, dqArray_tag** plhs, int nrhs, dqArray_tag** prhs) {
    if (nrhs % 2 == 0) dqErrMsg(StandardError::notEnoughInputs);
    double depth = std::numeric_limits<double>::infinity();
    std::vector<Criterion> criteria;
    for (int k = 1; k < nrhs; k += 2) {
        const std::string name = textOf(prhs[k]);
        // The depth may stand anywhere among the pairs, and the last one given counts.
        if (name == "-depth")
            depth = dqFirstValue(prhs[k + 1]);
        else
            criteria.push_back({name, prhs[k + 1]});
    }
    std::vector<QBInterfaceRef> found;
    // Results are not merged: if a parent and its child are both passed in, the child can be found
    // twice.
    for (const QBInterfaceRef& i : objectsIn(prhs[0])) collect(i.get(), depth, criteria, found);
    plhs[0] = makeHandleArray(int(found.size()), 1);
    for (size_t k = 0; k < found.size(); ++k) dqPutObject(plhs[0], int(k), found[k].get());
}
