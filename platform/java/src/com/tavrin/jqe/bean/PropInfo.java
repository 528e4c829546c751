package com.tavrin.jqe.bean;

import com.tavrin.beans.EnumPair;
import java.beans.IndexedPropertyDescriptor;
import java.beans.PropertyDescriptor;
import java.lang.reflect.Method;
import java.util.ArrayList;
import java.util.List;

/** One property of a bean class. The fields are read by peers/java/beans/bean_description.cpp. */
public final class PropInfo {
    private static final int CAN_SET = 1 << 1, IS_SAVED = 1 << 5, IS_COPIED = 1 << 6, IS_OBSERVED = 1 << 8,
        CONVERTS = 1 << 9;

    public String name, getMethodName, setMethodName, dataSignature;
    public int dataType, access, propType;
    public boolean enumProp, indexedProp, simpleProp;
    public EnumPair[] enumStrings;

    /** The property must have a getter or a setter without an index. */
    PropInfo(PropertyDescriptor property) {
        Method getter = property.getReadMethod(), setter = property.getWriteMethod();
        // Methods are looked up by their signature, which for a generic property is not that of the property's type.
        Class<?> type = getter != null ? getter.getReturnType() : setter.getParameterTypes()[0];
        name = property.getName();
        getMethodName = getter != null ? getter.getName() : null;
        setMethodName = setter != null && setter.getParameterTypes()[0] == type ? setter.getName() : null;
        dataSignature = type.getName().replace('.', '/');
        dataType = ClassInfoServer.codeOf(type);
        access = IS_OBSERVED | CONVERTS;
        if (setMethodName != null) access |= CAN_SET;
        // A copy would share any other object with its source, and a file cannot hold it.
        if (getter != null && setMethodName != null && ClassInfoServer.isValue(type)) access |= IS_SAVED | IS_COPIED;
        indexedProp = property instanceof IndexedPropertyDescriptor;
        simpleProp = true;
        enumStrings = type == int.class ? wordsOf(property) : new EnumPair[0];
        enumProp = enumStrings.length > 0;
    }

    /** The attribute is a list of triples: a word, its value, and Java source for the value. */
    private static EnumPair[] wordsOf(PropertyDescriptor property) {
        List<EnumPair> words = new ArrayList<>();
        if (property.getValue("enumerationValues") instanceof Object[] triples) {
            for (int i = 0; i + 1 < triples.length; i += 3) {
                if (triples[i] instanceof String word && triples[i + 1] instanceof Integer value) {
                    words.add(new EnumPair(word, value));
                }
            }
        }
        return words.toArray(new EnumPair[0]);
    }
}
